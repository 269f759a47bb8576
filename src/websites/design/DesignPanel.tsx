export { PanelToCome as DesignPanel } from "../PanelToCome";
