export { PanelToCome as PublishHistoryPanel } from "../PanelToCome";
