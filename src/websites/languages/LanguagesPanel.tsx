export { PanelToCome as LanguagesPanel } from "../PanelToCome";
