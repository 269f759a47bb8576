// The page on which a browser shows the stand-in's windows.
import type { Size } from "electron";
import type { InputEvent } from "./input";

/**
 * Always describes the whole screen: the bar and the layers are built anew from each one.
 */
export interface Layout {
  menus: { name: string; commands: string[] }[];
  windows: { id: number; title: string }[];
  frontWindow: number | undefined;
  /** The pages of the window in front, the lowest first. */
  layers: { page: number; x: number; y: number }[];
}

/**
 * The kinds are told apart by their property alone. The page takes whatever it doesn't recognise
 * for `ended`, so a new kind needs a branch of its own before that one.
 */
export type Update =
  | { layout: Layout }
  | { page: number; picture: string }
  | { contextMenu: string[] }
  | { notice: string }
  | { ended: true };

export type Gesture =
  | { size: Size }
  | { command: string; inContext?: true }
  | { window: number }
  /** Without a page, for the one that has the keyboard. */
  | { input: InputEvent; page?: number };

/** Runs in the browser, as text: it can use nothing around it. */
function show(bar: HTMLElement, screen: HTMLElement, notice: HTMLElement, contextMenu: HTMLElement): void {
  const address = `${location.pathname}/live`;
  // The last picture of each page, kept because a new layout makes new image elements, which would
  // otherwise stay blank until the next picture.
  const pictures = new Map<number, string>();
  const make = <Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    properties: Partial<HTMLElementTagNameMap[Tag]>,
  ): HTMLElementTagNameMap[Tag] => Object.assign(document.createElement(tag), properties);

  // One request at a time keeps the gestures in their order.
  const waiting: Gesture[] = [];
  let sending: Promise<unknown> = Promise.resolve();
  function send(gesture: Gesture): void {
    // Above 1, a post that hasn't started yet will take this gesture along. Three mouse moves
    // during a running request thus leave together in the next one.
    if (waiting.push(gesture) > 1) return;
    const post = () => fetch(address, { method: "POST", body: JSON.stringify(waiting.splice(0)) });
    // Given twice so that a failed request doesn't block the later ones; the gestures that it
    // carried are lost.
    sending = sending.then(post, post);
  }

  // The names and the flags are matched by index, so both lists must keep the same order.
  const modifiersOf = (event: MouseEvent | KeyboardEvent) =>
    (["shift", "control", "alt", "meta"] as const).filter(
      (_, index) => [event.shiftKey, event.ctrlKey, event.altKey, event.metaKey][index],
    );

  function layer({ page, x, y }: Layout["layers"][number]): HTMLImageElement {
    // The id is how a later picture finds its image. Without `draggable: false` the browser would
    // drag the picture instead of reporting the mouse's moves.
    const image = make("img", { id: `page-${page}`, src: pictures.get(page) ?? "", alt: "", draggable: false });
    Object.assign(image.style, { left: `${x}px`, top: `${y}px` });
    // Offsets count from the image's own corner, which makes them coordinates within the page
    // wherever its layer lies.
    const at = (event: MouseEvent) => ({ x: event.offsetX, y: event.offsetY, modifiers: modifiersOf(event) });
    const press = (type: "mouseDown" | "mouseUp") => (event: MouseEvent) => {
      // A press closes an open context menu; a release leaves it as it is.
      contextMenu.hidden ||= type === "mouseDown";
      // The menu's commands arrive later, as an update, so the place of the press is noted while
      // the menu is still hidden.
      if (contextMenu.hidden) Object.assign(contextMenu.style, { left: `${event.x}px`, top: `${event.y}px` });
      const button = (["left", "middle", "right"] as const)[event.button];
      send({ page, input: { type, ...at(event), button, clickCount: event.detail } });
    };
    image.onmousedown = press("mouseDown");
    image.onmouseup = press("mouseUp");
    image.onmousemove = (event) => {
      // Bit 1 is the left button. `dispatchInput` needs this name to send the move as a drag, for
      // instance while text is being selected.
      const modifiers = event.buttons & 1 ? (["leftbuttondown"] as const) : [];
      send({ page, input: { type: "mouseMove", ...at(event), modifiers: [...modifiers] } });
    };
    // Browsers count a turn downwards and the runtime upwards: 100 down leaves here as -100, and
    // `dispatchInput` turns it back for Chromium.
    image.onwheel = (event) =>
      send({ page, input: { type: "mouseWheel", ...at(event), deltaX: -event.deltaX, deltaY: -event.deltaY } });
    return image;
  }

  function menu({ name, commands }: Layout["menus"][number]): HTMLSelectElement {
    const select = make("select", { ariaLabel: name, hidden: commands.length === 0 });
    // The hidden first option shows the menu's name while nothing is chosen.
    select.append(make("option", { text: name, hidden: true }), ...commands.map((command) => new Option(command)));
    select.onchange = () => {
      send({ command: select.value });
      // Back to the name, or choosing the same command again would be no change and send nothing.
      select.selectedIndex = 0;
      // Keys that go to a focused select are ignored by `pressKey`, so the pages would get none.
      select.blur();
    };
    return select;
  }

  const fit = (): void => send({ size: { width: screen.clientWidth, height: screen.clientHeight } });

  function layOut({ menus, windows, frontWindow, layers }: Layout): void {
    const windowButtons = windows.map(({ id, title }) =>
      make("button", { textContent: title, disabled: id === frontWindow, onclick: () => send({ window: id }) }),
    );
    // The notice is moved, not made anew, and so keeps its text.
    bar.replaceChildren(...menus.map(menu), notice, ...(windows.length > 1 ? windowButtons : []));
    screen.replaceChildren(...layers.map(layer));
    // Tells the shell the size at the first layout too, since `resize` reports only later changes.
    fit();
  }

  function pressKey(event: KeyboardEvent): void {
    if (event.target instanceof HTMLSelectElement) return;
    const modifiers = modifiersOf(event);
    // Ctrl with Alt is how AltGr often arrives, and that types characters, so it doesn't count as
    // a shortcut.
    const isShortcut = (event.ctrlKey && !event.altKey) || event.metaKey;
    // The browser's own clipboard is the one that the user means.
    if (isShortcut && event.key === "v") return;
    event.preventDefault();
    // Gives the names that `dispatchKey` looks up: "ArrowUp" becomes "Up".
    const keyCode = event.key === " " ? "Space" : event.key.replace("Arrow", "");
    send({ input: { type: event.type === "keyup" ? "keyUp" : "keyDown", keyCode, modifiers } });
    // A key press alone enters no text, so a character follows it. Counting by `Array.from` takes
    // an emoji for one character, while names such as "Tab" are longer and send none.
    if (event.type === "keydown" && !isShortcut && (Array.from(event.key).length === 1 || event.key === "Enter"))
      send({ input: { type: "char", keyCode } });
  }

  const updates = new EventSource(address);
  updates.onmessage = ({ data }) => {
    const update: Update = JSON.parse(data);
    if ("layout" in update) layOut(update.layout);
    else if ("notice" in update) {
      // A notice that ends in a web address becomes a link to it, with the whole notice as its
      // text.
      const [href] = /https?:\/\/\S+$/.exec(update.notice) ?? [];
      notice.replaceChildren(href ? make("a", { href, target: "_blank", text: update.notice }) : update.notice);
    } else if ("picture" in update) {
      pictures.set(update.page, `data:image/jpeg;base64,${update.picture}`);
      // A page outside the current layout has no image; its picture waits in the map.
      document.getElementById(`page-${update.page}`)?.setAttribute("src", pictures.get(update.page) ?? "");
    } else if ("contextMenu" in update) {
      const choose = (command: string) => () => send({ command, inContext: true });
      contextMenu.replaceChildren(
        ...update.contextMenu.map((name) => make("button", { textContent: name, onclick: choose(name) })),
      );
      contextMenu.hidden = update.contextMenu.length === 0;
    } else {
      // An open EventSource would keep trying to connect again.
      updates.close();
      document.body.textContent = "The application has quit.";
    }
  };
  // A click on a button bubbles up to here, so its command is sent first and then the menu closes.
  contextMenu.onclick = () => (contextMenu.hidden = true);
  addEventListener("resize", fit);
  addEventListener("keydown", pressKey);
  addEventListener("keyup", pressKey);
  addEventListener("contextmenu", (event) => event.preventDefault());
  addEventListener("paste", ({ clipboardData }) => {
    // Goes through whole characters, not UTF-16 halves, and sends each as typed text without key
    // presses.
    for (const keyCode of clipboardData?.getData("text") ?? "") send({ input: { type: "char", keyCode } });
  });
}

/**
 * The script stands after the elements because it looks them up at once, and its four tags must
 * keep the order of the parameters of `show`. That function's text lands inside the script
 * element, so it must never contain a closing script tag.
 */
export const screenPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="referrer" content="no-referrer">
<title>Kestrune Varivuvi</title>
<style>
  :root { color-scheme: light dark }
  body { display: grid; grid: 28px 1fr / 100%; height: 100vh; margin: 0; font: 13px system-ui, sans-serif }
  header { display: flex; align-items: center; gap: 2px; padding: 0 6px }
  select, button { appearance: none; field-sizing: content; padding: 3px 8px; border: 0; border-radius: 4px; background: Canvas; font: inherit }
  select:hover, button:enabled:hover { background: color-mix(in srgb, CanvasText 10%, Canvas) }
  output { flex: 1; overflow: hidden; padding: 0 12px; text-overflow: ellipsis; white-space: nowrap }
  main { position: relative; overflow: auto; scrollbar-width: none }
  img { position: absolute }
  menu { position: fixed; margin: 0; padding: 4px; border-radius: 8px; background: Canvas; box-shadow: 0 4px 16px #0004 }
  menu button { display: block; width: 100%; text-align: left }
</style>
<header><output></output></header><main></main><menu hidden></menu>
<script>(${show})(...["header", "main", "output", "menu"].map((tag) => document.querySelector(tag)))</script>
</html>`;
