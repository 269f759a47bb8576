export { PanelToCome as DomainsPanel } from "../PanelToCome";
