// For developers: every component of the kit in its states. `npx vite`, then /gallery.html (?only=Button for one).
import "@fontsource-variable/inter/wght.css";
import "../app/main.css";
import { createRoot } from "react-dom/client";
import { startTranslations } from "@/i18n/config";
import { GalleryPage } from "./GalleryPage";

// No `await` at the top level: in a build, the catalogues' chunks would wait for this one while it waits for them.
void startTranslations().then(() => createRoot(document.getElementById("app")!).render(<GalleryPage />));
