export { ComingPage as EmbedWidgetsNewRoute } from "@/kernel/frame/ComingPage";
