export { ComingPage as WebsiteBuilderEditorRoute } from "@/kernel/frame/ComingPage";
