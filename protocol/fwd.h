#pragma once

// Every record by name.
