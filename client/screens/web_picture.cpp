/*
 * Names the url as the image's sprite at once, then shows either image or placeholder, and swaps
 * them when a late picture arrives.
 */
#include "client/screens/web_picture.h"

#include "client/screens/meta_client.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

using namespace Platform;

void ShowWebPicture(MetaClient& meta, Image& image, Object& placeholder, const std::string& url) {
    image.Sprite = url;                                                     // a late one shows itself only where it is still wanted
    bool isThere = meta.TryLoadImageFromUrl(url, [image = Ref(image), placeholder = Ref(placeholder), url] {
        // By then the image may be gone or may have been given another url.
        if (!image || image->Sprite != url) return;
        image->Owner().SetActive(true);
        placeholder->SetActive(false);
    });
    image.Owner().SetActive(isThere);
    placeholder.SetActive(!isThere);
}

}
