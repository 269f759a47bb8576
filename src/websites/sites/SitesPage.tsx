export { ComingPage as SitesPage } from "@/kernel/frame/ComingPage";
