import "./main.css";
import { createRoot } from "react-dom/client";
import { startTranslations } from "@/i18n/config";
import { AppRoot } from "./AppRoot";

await startTranslations();
createRoot(document.getElementById("app")!).render(<AppRoot />);
