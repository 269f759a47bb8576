// For developers: every component of the kit in its states. `npx vite`, then /gallery.html (?only=Button for one).
import "../app/main.css";
import { lazy, Suspense, type ComponentType } from "react";
import { createRoot } from "react-dom/client";
import { startTranslations } from "@/i18n/config";

const examples = import.meta.glob<ComponentType>("./**/*.example.tsx", { import: "default" });
const only = new URLSearchParams(location.search).get("only");

function Gallery() {
  const shown = Object.entries(examples).flatMap(([path, load]) => {
    const name = path.split("/").at(-1)!.replace(".example.tsx", "");
    return only && only !== name ? [] : [{ name, Example: lazy(async () => ({ default: await load() })) }];
  });
  return (
    <main className="tw:mx-auto tw:flex tw:max-w-[1200px] tw:flex-col tw:gap-6 tw:p-4">
      {shown.map(({ name, Example }) => (
        <section key={name} aria-label={name}>
          <h2 className="tw:mb-2 tw:text-sm tw:font-semibold tw:text-ink-soft">{name}</h2>
          <div className="tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4">
            <Suspense fallback={null}>
              <Example />
            </Suspense>
          </div>
        </section>
      ))}
    </main>
  );
}

await startTranslations();
createRoot(document.getElementById("app")!).render(<Gallery />);
