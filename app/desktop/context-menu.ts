/*
 * Builds the right-click menu of a page from what lies under the pointer. For each context-menu
 * event the spot's details go through one function per topic, each returning a section of items or
 * an empty list; joinSections then merges them into one template. setUpContextMenu supplies the
 * one action this code can't do itself, opening a new window.
 */
import { clipboard, type ContextMenuParams, Menu, type MenuItemConstructorOptions, type WebContents } from "electron";
import { isAppAddress, isOutsideAddress, openOutside, shareableAddress } from "./addresses";
import { isDev } from "./settings";
import { createTab, windowOfTab } from "./tabs";

type Items = MenuItemConstructorOptions[];

/**
 * Installing twice would open two menus per click. The set is weak so that it doesn't keep closed
 * pages in memory.
 */
const pagesWithMenu = new WeakSet<WebContents>();
let openInNewWindow: (url: string) => void = () => undefined;

export function setUpContextMenu({ onOpenInNewWindow }: { onOpenInNewWindow: (url: string) => void }): void {
  // Menu items read this variable when clicked, so pages that already have their menu use the new
  // function too. Until the first call, the item does nothing.
  openInNewWindow = onOpenInNewWindow;
}

export function installContextMenu(page: WebContents): void {
  if (pagesWithMenu.has(page)) return;
  pagesWithMenu.add(page);
  page.on("context-menu", (_event, spot) => {
    // The order here is the order on screen. Sections aren't exclusive: a linked image gets both
    // link and image items.
    const items = joinSections([
      ...(spot.misspelledWord ? spellingSections(page, spot) : []),
      spot.linkURL ? linkItems(page, spot.linkURL) : [],
      spot.hasImageContents ? imageItems(page, spot) : [],
      editItems(spot),
      isDev ? [{ label: "Inspect Element", click: () => page.inspectElement(spot.x, spot.y) }] : [],
    ]);
    if (items.length > 0) Menu.buildFromTemplate(items).popup({ window: windowOfTab(page) });
  });
}

/**
 * Empty sections are removed before separators go in, so none can lead, trail or double up: [[a],
 * [], [b, c]] becomes a, separator, b, c.
 */
function joinSections(sections: Items[]): Items {
  return sections
    .filter((items) => items.length > 0)
    .flatMap((items, index): Items => (index === 0 ? items : [{ type: "separator" }, ...items]));
}

function spellingSections(page: WebContents, { misspelledWord, dictionarySuggestions }: ContextMenuParams): Items[] {
  const suggestions = dictionarySuggestions.map((word) => ({
    label: word,
    click: () => page.replaceMisspelling(word),
  }));
  return [
    suggestions.length > 0 ? suggestions : [{ label: "No spelling suggestions", enabled: false }],
    [
      {
        label: "Add to Dictionary",
        click: () => void page.session.addWordToSpellCheckerDictionary(misspelledWord),
      },
    ],
  ];
}

function linkItems(page: WebContents, url: string): Items {
  const openInNewTab = (): void => {
    // Looked up at the click, not when the menu is built, since the tab may have lost its window
    // in between; then nothing opens.
    const window = windowOfTab(page);
    if (window) createTab(window, url);
  };
  return [
    ...(isAppAddress(url)
      ? [
          { label: "Open Link in New Tab", click: openInNewTab },
          { label: "Open Link in New Window", click: () => openInNewWindow(url) },
        ]
      : []),
    ...(isOutsideAddress(url) ? [{ label: "Open Link in Browser", click: () => openOutside(url) }] : []),
    { label: "Copy Link Address", click: () => clipboard.writeText(shareableAddress(url)) },
  ];
}

function imageItems(page: WebContents, { srcURL, x, y }: ContextMenuParams): Items {
  // An image under another scheme, such as file:, can still be copied but not saved, unless it is
  // one of the application's own addresses.
  const canSave = /^(https?|data|blob):/.test(srcURL) || isAppAddress(srcURL);
  return [
    { label: "Copy Image", click: () => page.copyImageAt(x, y) },
    ...(srcURL ? [{ label: "Copy Image Address", click: () => clipboard.writeText(shareableAddress(srcURL)) }] : []),
    ...(canSave ? [{ label: "Save Image As…", click: () => page.downloadURL(srcURL) }] : []),
  ];
}

function editItems({ editFlags }: ContextMenuParams): Items {
  // A role brings its own label and action from Electron, so these items need neither. The const
  // assertion keeps the literal type that the role property demands.
  return [
    ...(editFlags.canCut ? [{ role: "cut" } as const] : []),
    ...(editFlags.canCopy ? [{ role: "copy" } as const] : []),
    ...(editFlags.canPaste ? [{ role: "paste" } as const] : []),
    ...(editFlags.canSelectAll ? [{ role: "selectAll" } as const] : []),
  ];
}
