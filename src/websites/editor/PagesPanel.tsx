import { useQuery } from "@tanstack/react-query";
import { LoadState } from "@/kit/status/LoadState";
import { useEditorView } from "../editor-view";
import type { PanelProps } from "../panels";
import { pagesQuery } from "../site-queries";

/** The site's pages, one of which is on the canvas. */
export function PagesPanel({ brandId, site }: PanelProps) {
  const { pageId, selectPage } = useEditorView();
  const pages = useQuery(pagesQuery(brandId, site.id));
  return (
    <LoadState of={pages}>
      {(loaded) => (
        <ul data-walkthrough="site-editor-pages" className="tw:m-0 tw:flex tw:list-none tw:flex-col tw:gap-1 tw:p-0">
          {loaded.map(({ id, title }) => (
            <li key={id}>
              <button
                type="button"
                aria-current={id === pageId || undefined}
                onClick={() => selectPage(id)}
                className="tw:w-full tw:rounded-control tw:px-3 tw:py-2 tw:text-left tw:hover:bg-hover tw:aria-[current=true]:bg-accent-soft"
              >
                {title}
              </button>
            </li>
          ))}
        </ul>
      )}
    </LoadState>
  );
}
