/*
 * Shows the kit's example files on one searchable page, each running live above its source text.
 * Vite collects the files, and a single sorted list is built from them when the module loads. The
 * search narrows that list for the navigation and the main column alike, while `only` from the
 * address narrows just the main column. Each example has its own error boundary, so one that fails
 * to render leaves the others standing.
 */
import { lazy, Suspense, useState, type ComponentType } from "react";
import { searchFor } from "./values/typed-search";
import { cn } from "./cn";
import { EmptyState } from "./status/EmptyState";
import { ErrorBoundary } from "./status/ErrorBoundary";
import { LoadingPanel } from "./status/LoadingPanel";
import { SearchInput } from "./inputs/SearchInput";
import { ToastRegion } from "./popups/ToastRegion";

/**
 * Holds one import function per file, so an example's code is fetched when it first renders. The
 * keys are paths, the same ones as in `sources`.
 */
const loaders = import.meta.glob<ComponentType>("./**/*.example.tsx", { import: "default" });
/**
 * Loaded eagerly as plain text, because the search needs the component names in it before an
 * example has rendered.
 */
const sources = import.meta.glob<string>("./**/*.example.tsx", { query: "?raw", import: "default", eager: true });

/** The kit's components that an example's source imports. */
const componentsOf = (source: string) =>
  [...source.matchAll(/import \{([^}]+)\} from "\./g)].flatMap(
    ([, names]) => names?.match(/(?<!type )\b[A-Z][a-z]\w*/g) ?? [],
  );

/**
 * "./table/DataTable.example.tsx" gives the name "DataTable" and the folder "table";
 * "./House.example.tsx" gives the folder "". `lazy` expects an object with a `default`, but the
 * loader already yields the component, hence the wrapping. The lazy components must be made
 * outside the render, or each render would mount new ones and lose their state.
 */
const examples = Object.entries(loaders)
  .map(([path, load]) => ({
    name: path.replace(/^.*\/|\.example\.tsx$/g, ""),
    folder: path.split("/").slice(1, -1).join("/"),
    source: sources[path] ?? "",
    components: componentsOf(sources[path] ?? ""),
    Example: lazy(async () => ({ default: await load() })),
  }))
  // The house pieces lie in no folder, and so come first; the older look-alikes come last.
  .toSorted(
    (a, b) =>
      Number(a.folder.startsWith("classic")) - Number(b.folder.startsWith("classic")) ||
      a.folder.localeCompare(b.folder) ||
      a.name.localeCompare(b.name),
  );

/**
 * Read once at load. That is enough because the page's links are plain anchors, which load the
 * page anew.
 */
const only = new URLSearchParams(location.search).get("only");

export function GalleryPage() {
  const [query, setQuery] = useState("");
  const isFound = searchFor(query);
  // Matches on imported components too, so a piece is also found through examples that merely use
  // it.
  const found = examples.filter(({ name, components }) => isFound([name, ...components].join(" ")));
  // A typed search overrides `only`: "?only=House" shows one example while the field is blank, and
  // all matches once something is typed. An unknown name leaves nothing, which brings up the empty
  // state.
  const shown = only && !query.trim() ? found.filter(({ name }) => name === only) : found;
  return (
    <div className="tw:mx-auto tw:grid tw:max-w-[1440px] tw:grid-cols-1 tw:items-start tw:gap-x-6 tw:lg:grid-cols-[220px_minmax(0,1fr)]">
      <header className="tw:flex tw:flex-col tw:gap-3 tw:p-4 tw:pb-0 tw:lg:sticky tw:lg:top-0 tw:lg:h-dvh tw:lg:pr-0">
        <h1 className="tw:text-xl tw:font-semibold">
          <a href="?">Interface kit</a>
        </h1>
        <SearchInput value={query} onChange={setQuery} placeholder="Find a component" />
        <nav aria-label="Examples" className="tw:flex tw:overflow-auto tw:p-1 tw:text-sm tw:lg:flex-col">
          {found.map(({ name, folder }) => (
            <a
              key={folder + name}
              href={`?only=${name}`}
              aria-current={name === only ? "page" : undefined}
              className={cn(
                "tw:flex tw:justify-between tw:gap-2 tw:rounded-control tw:px-2 tw:py-1 tw:hover:bg-sunken",
                name === only && "tw:bg-accent-soft tw:font-medium tw:text-accent-strong",
              )}
            >
              {name}
              <span className="tw:text-ink-faint tw:max-lg:hidden">{folder}</span>
            </a>
          ))}
        </nav>
      </header>
      <main className="tw:flex tw:flex-col tw:gap-10 tw:p-4">
        {shown.length === 0 && <EmptyState iconName="input-search" title="No example shows such a component" />}
        {shown.map(({ name, folder, source, components, Example }) => (
          <section key={folder + name} aria-label={name}>
            <h2 className="tw:text-lg tw:font-semibold">{name}</h2>
            <p className="tw:mb-3 tw:text-xs tw:text-ink-faint">{components.join(" · ")}</p>
            <div className="tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4">
              <ErrorBoundary label={name}>
                <Suspense fallback={<LoadingPanel />}>
                  <Example />
                </Suspense>
              </ErrorBoundary>
            </div>
            <details className="tw:mt-2 tw:text-xs">
              <summary className="tw:w-fit tw:cursor-pointer tw:text-ink-soft">Source</summary>
              <pre className="tw:mt-2 tw:overflow-x-auto tw:rounded-card tw:bg-ink tw:p-4 tw:text-white">{source}</pre>
            </details>
          </section>
        ))}
      </main>
      <ToastRegion />
    </div>
  );
}
