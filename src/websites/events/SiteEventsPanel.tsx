export { PanelToCome as SiteEventsPanel } from "../PanelToCome";
