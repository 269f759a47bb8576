export { PanelToCome as RepliesPanel } from "../PanelToCome";
