#pragma once

// Makes the engine's own widgets known to ComponentTypes; called by it when a layout first asks for one.
void AddWidgets();
