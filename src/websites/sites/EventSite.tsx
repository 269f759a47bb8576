export { ComingPage as EventSite } from "@/kernel/frame/ComingPage";
