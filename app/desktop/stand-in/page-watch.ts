// Tells the stand-in what the runtime would notice of a page by itself.
import type * as Runtime from "electron";

export const WATCH_WORLD = "watch";
export const WATCH_BINDING = "tellStandIn";

type Spot = Pick<
  Runtime.ContextMenuParams,
  "x" | "y" | "linkURL" | "srcURL" | "hasImageContents" | "misspelledWord" | "dictionarySuggestions"
> & { editFlags: Pick<Runtime.EditFlags, "canCut" | "canCopy" | "canPaste" | "canSelectAll"> };

export type PageNote = { title: string } | { rightClick: Spot } | { leaveFor: string };

/** Runs in the page, as text: it can use nothing around it. */
function watch(binding: (json: string) => void): void {
  const tell = (note: PageNote): void => binding(JSON.stringify(note));

  let title = "";
  new MutationObserver(() => {
    if (document.title !== title) tell({ title: (title = document.title) });
  }).observe(document, { childList: true, subtree: true, characterData: true });

  // Chromium would ask the user about an address that only another program opens, and take no keys meanwhile.
  navigation.addEventListener("navigate", (event) => {
    if (/^(https?|about|blob|data|javascript):/i.test(event.destination.url)) return;
    event.preventDefault();
    tell({ leaveFor: event.destination.url });
  });

  addEventListener("contextmenu", (event) => {
    const [target] = event.composedPath();
    if (event.defaultPrevented || !(target instanceof Element)) return;
    event.preventDefault();
    const isEditable = target.matches(":read-write");
    const hasSelection = String(getSelection()) !== "";
    tell({
      rightClick: {
        x: event.clientX,
        y: event.clientY,
        linkURL: target.closest<HTMLAnchorElement>("a[href]")?.href ?? "",
        srcURL: target instanceof HTMLImageElement ? target.src : "",
        hasImageContents: target instanceof HTMLImageElement,
        misspelledWord: "",
        dictionarySuggestions: [],
        editFlags: {
          canCut: isEditable && hasSelection,
          canCopy: hasSelection,
          canPaste: isEditable,
          canSelectAll: isEditable || hasSelection,
        },
      },
    });
  });
}

export const watchScript = `if (window === window.top) (${watch})(${WATCH_BINDING})`;
