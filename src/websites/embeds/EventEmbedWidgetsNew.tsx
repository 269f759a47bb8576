export { ComingPage as EventEmbedWidgetsNew } from "@/kernel/frame/ComingPage";
