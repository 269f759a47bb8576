export { ComingPage as EmbedWidgetsEditRoute } from "@/kernel/frame/ComingPage";
