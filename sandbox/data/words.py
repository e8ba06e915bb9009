"""Texts without rows: those of texts/, a file for each theme with "key: text" in each line, and those of which a list has one for each member."""
from pathlib import Path

from rows import ELEMENTS, lines, text
from rules import QUALITIES

MONTHS = ["January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November", "December"]
DAYS = ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"]
LANGUAGES = {"English": "English", "French": "Français", "Finnish": "Suomi", "German": "Deutsch", "Spanish": "Español", "Portuguese": "Português",
             "Dutch": "Nederlands", "Italian": "Italiano", "Russian": "Русский", "Turkish": "Türkçe", "Chinese": "中文"}
CARD_TYPES = {"AwakenNormal": ("Dream", "Given up, it awakens a new skill."), "AwakenReinforce": ("Echo", "Given up, it raises an awakened skill."),
              "AwakenConvert": ("Prism", "Given up, it changes an awakened skill."), "Exp": ("Spirit", "Heroes who train with it learn fast."),
              "Gold": ("Idol", "Sells for much gold."), "Sacrifice": ("Offering", "Made to be given up."), "Evolve": ("Relic", "Heroes need it to evolve.")}
STATUSES = {
    "Enraged": "strikes at once", "Shielded": "a shield takes the blows", "Frozen": "can't move", "Stunned": "can't move", "Poisoned": "loses a share of health each turn",
    "Cursed": "has no skills", "Delayed": "waits longer", "Corrupted": "is hurt when it ends", "Burning": "is hurt each turn", "Taunting": "draws all blows",
    "Protected": "takes less damage", "Hidden": "can't be aimed at", "DivineShield": "takes no blow", "Healing": "heals each turn", "StunResistant": "can't be stunned",
    "FreezeResistant": "can't be frozen", "Immune": "can't be hurt", "BuffPrevented": "can't be helped", "DebuffPrevented": "can't be weakened", "Suicide": "falls when it ends",
    **{f"{stat}{change}": f"{name} {way}" for stat, name in (("Atk", "strength"), ("Def", "defence"), ("Rec", "recovery"), ("Dodge", "dodging"), ("Accuracy", "accuracy"),
        ("CriticalChance", "critical chance"), ("Critical", "critical damage"), ("Reflect", "reflecting"), ("Destroy", "destroying"), ("Leech", "leeching"))
       for change, way in (("Boosted", "is higher"), ("Decreased", "is lower"))},
}


def enumerated():
    """Texts of which there is one for each member of a list."""
    for month in MONTHS:
        text(f"month.{month}", month)
        text(f"month.abbreviation.{month}", month[:3])
    for day in DAYS:
        text(f"day.{day}", day)
    for difficulty in ("Normal", "Nightmare", "Hell"):
        text(f"difficulty.{difficulty}", difficulty)
    for quality in QUALITIES:
        text(f"quality.{quality}", quality)
    for language, name in LANGUAGES.items():
        text(f"language.{language}", name)
    for type, (name, description) in CARD_TYPES.items():
        text(f"heroinfo.cardtype.{type}.title", name)
        text(f"heroinfo.cardtype.{type}.desc", description)
    for scroll in ("Skill", "Royal", "Divine", "Combo"):
        text(f"tinkerer.scrolls.{scroll}.name", "{0} scroll" if scroll == "Skill" else scroll + " {0} scroll")
        text(f"tinkerer.scrolls.{scroll}.description", "Teaches a {0} skill.")
    for summon in ("rare", "honor", *ELEMENTS):
        text(f"herofind.summon_{summon}.caption", f"{summon.capitalize()} summon")
        text(f"herofind.summon_{summon}.desc", {"rare": "Three stars or more", "honor": "Two to four stars"}.get(summon, "For guild or arena points"))


def purchases():
    for error in ("Uninitialized", "StoreDisabled", "PurchaseInProgress", "ProductsNotReceived", "ServiceUnavailable", "BillingUnavailable"):
        text(f"shop.purchase.error.{error}", "The merchant is away. Try again later.")
    for error in ("InvalidProduct", "ItemUnavailable", "ItemNotOwned", "Developer", "Fatal", "Consume", "Unknown", "ReceiptNotAvailable", "ValidationFailed"):
        text(f"shop.purchase.error.{error}", "The purchase failed. The merchant shakes his head.")
    text("shop.purchase.error.ItemAlreadyOwned", "You have paid already. It is on its way.")
    for error in ("Canceled", "UserCanceled"):
        text(f"shop.purchase.error.{error}", "You changed your mind.")


def build():
    for file in sorted((Path(__file__).parent / "texts").glob("*.txt")):
        for key, said in lines(file.read_text()):
            text(key, said)
    enumerated()
    purchases()
