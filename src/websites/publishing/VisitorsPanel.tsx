export { PanelToCome as VisitorsPanel } from "../PanelToCome";
