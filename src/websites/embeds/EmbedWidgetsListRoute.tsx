export { ComingPage as EmbedWidgetsListRoute } from "@/kernel/frame/ComingPage";
