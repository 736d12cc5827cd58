/*
 * Declares the one call that enters the widget components into a registry.
 */
#pragma once

namespace quav {

class ComponentTypes;

void registerWidgetTypes(ComponentTypes& types);

}  // namespace quav
