export { PanelToCome as ContentPanel } from "../PanelToCome";
