export { ComingPage as EventEmbedWidgetsEdit } from "@/kernel/frame/ComingPage";
