// The page at the top of every window: its tabs, and the buttons that move the tab in front.
import type { StripBridge } from "../bridges/strip-bridge";
import type { NavState, TabState } from "../records";

declare const shell: StripBridge;

function find<Kind extends Element>(selector: string, kind: new () => Kind, within: ParentNode = document): Kind {
  const element = within.querySelector(selector);
  if (!(element instanceof kind)) throw new Error(`The strip has no ${selector}`);
  return element;
}

const button = (id: string): HTMLButtonElement => find(`#${id}`, HTMLButtonElement);
const list = find("#tabs", HTMLElement);
const tabs = new Map<string, HTMLElement>();
let shownTabId: string | null = null;

function showTabs(state: TabState): void {
  for (const id of tabs.keys()) if (!state.tabs.some((tab) => tab.id === id)) removeTab(id);
  for (const { id, title } of state.tabs) {
    const tab = tabs.get(id) ?? addTab(id);
    const isActive = id === state.activeTabId;
    find(".title", HTMLElement, tab).textContent = title;
    tab.title = title;
    tab.ariaSelected = String(isActive);
    tab.tabIndex = isActive ? 0 : -1;
    if (isActive) document.title = title;
  }
  showScrollButtons();
  // Only a change of tab scrolls: a new title must not take the row from under the user's hand.
  if (state.activeTabId !== shownTabId) revealActiveTab();
  shownTabId = state.activeTabId;
}

function revealActiveTab(): void {
  list.querySelector('[aria-selected="true"]')?.scrollIntoView({ inline: "nearest", block: "nearest" });
}

/** Tabs only ever join at the end. */
function addTab(id: string): HTMLElement {
  const tab = find(".tab", HTMLElement, document.importNode(find("#tab", HTMLTemplateElement).content, true));
  const closeButton = find(".close", HTMLButtonElement, tab);
  const closeByPointer = (): void => {
    // The others keep their width until the pointer leaves, so that the next one comes to lie under it.
    list.style.setProperty("--tab-width", `${tab.getBoundingClientRect().width}px`);
    shell.tabs.close(id);
  };

  tab.addEventListener("mousedown", (event) => {
    // The keyboard stays with the page, and the middle button starts no scrolling.
    event.preventDefault();
    if (event.button === 0 && !event.composedPath().includes(closeButton)) shell.tabs.activate(id);
  });
  tab.addEventListener("auxclick", (event) => event.button === 1 && closeByPointer());
  closeButton.addEventListener("click", closeByPointer);
  tab.addEventListener("keydown", (event) => {
    const neighbour = neighbourFor(event.key, tab);
    if (neighbour instanceof HTMLElement) neighbour.focus();
    else if (event.key === "Enter" || event.key === " ") shell.tabs.activate(id);
    else if (event.key === "Delete" || event.key === "Backspace") shell.tabs.close(id);
    else return;
    event.preventDefault();
  });

  releaseWidths();
  tabs.set(id, tab);
  list.append(tab);
  return tab;
}

function neighbourFor(key: string, tab: HTMLElement): Element | null | undefined {
  return {
    ArrowLeft: tab.previousElementSibling ?? list.lastElementChild,
    ArrowRight: tab.nextElementSibling ?? list.firstElementChild,
    Home: list.firstElementChild,
    End: list.lastElementChild,
  }[key];
}

function removeTab(id: string): void {
  const tab = tabs.get(id);
  const heir = tab?.nextElementSibling ?? tab?.previousElementSibling;
  if (tab === document.activeElement && heir instanceof HTMLElement) heir.focus();
  tab?.remove();
  tabs.delete(id);
}

const releaseWidths = (): void => void list.style.removeProperty("--tab-width");

function showScrollButtons(): void {
  const [earlier, later] = [button("earlier"), button("later")];
  // The room that the two take would be the tabs' again without them.
  const overflows = list.scrollWidth > list.clientWidth + earlier.offsetWidth + later.offsetWidth;
  earlier.hidden = later.hidden = !overflows;
  earlier.disabled = list.scrollLeft < 1;
  later.disabled = list.scrollLeft + list.clientWidth > list.scrollWidth - 1;
}

function showNavigation({ canGoBack, canGoForward }: NavState): void {
  button("back").disabled = !canGoBack;
  button("forward").disabled = !canGoForward;
}

const scrollByPage = (direction: 1 | -1) => (): void =>
  list.scrollBy({ left: direction * list.clientWidth * 0.75, behavior: "smooth" });

const commands = {
  back: shell.nav.back,
  forward: shell.nav.forward,
  reload: shell.nav.reload,
  home: shell.nav.home,
  "new-tab": shell.tabs.create,
  earlier: scrollByPage(-1),
  later: scrollByPage(1),
};
for (const [id, command] of Object.entries(commands)) button(id).addEventListener("click", () => command());

list.addEventListener("wheel", ({ deltaY }) => list.scrollBy({ left: deltaY }), { passive: true });
list.addEventListener("scroll", showScrollButtons);
new ResizeObserver(showScrollButtons).observe(list);
addEventListener("resize", () => {
  showScrollButtons();
  revealActiveTab();
});
find("header", HTMLElement).addEventListener("mouseleave", releaseWidths);
// Coming from the page by keyboard, the user starts at the tab that they were in.
addEventListener("focus", () => {
  if (!document.querySelector("header:hover")) tabs.get(shownTabId ?? "")?.focus();
});

document.documentElement.dataset.platform = shell.platform;
shell.on("tabs:state", showTabs);
shell.on("nav:state", showNavigation);
void shell.tabs.getState().then(showTabs);
void shell.nav.getState().then(showNavigation);
