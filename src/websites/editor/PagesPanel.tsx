export { PanelToCome as PagesPanel } from "../PanelToCome";
