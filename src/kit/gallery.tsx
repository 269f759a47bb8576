// For developers: every component of the kit in its states. `npx vite`, then /gallery.html (?only=Button for one).
import "@fontsource-variable/inter/wght.css";
import "../app/main.css";
import { createRoot } from "react-dom/client";
import { startTranslations } from "@/i18n/config";
import { GalleryPage } from "./GalleryPage";

await startTranslations();
createRoot(document.getElementById("app")!).render(<GalleryPage />);
