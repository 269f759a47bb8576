export { PanelToCome as MediaPanel } from "../PanelToCome";
