export { PanelToCome as IdeasPanel } from "../PanelToCome";
