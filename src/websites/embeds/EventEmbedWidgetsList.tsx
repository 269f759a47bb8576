export { ComingPage as EventEmbedWidgetsList } from "@/kernel/frame/ComingPage";
