export { PanelToCome as SiteSettingsPanel } from "../PanelToCome";
