// The stand-in has no windows of its own to look at. This shows the one in front on a page of this machine, with the
// menus, and passes the user's pointer and keys on.
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { createServer, type ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import { app } from "./app";
import { desk } from "./machine";
import type { Menu } from "./menus";
import { type Gesture, type Layout, screenPage, type Update } from "./screen-page";
import { WebContents } from "./web-contents";
import { BrowserWindow } from "./windows";

/** Answers the page's address, which holds a secret: whoever has it uses the application. */
export async function serveScreen(): Promise<string> {
  const path = `/${randomUUID()}`;
  const viewers = new Set<ServerResponse>();
  // The latest picture of a page by its id, for viewers who connect after it was sent.
  const pictures = new Map<number, string>();
  let layout = "";
  // Writes a server-sent event: one data line, ended by an empty line. JSON escapes line breaks
  // within texts, so an update can't fall apart into two events.
  const tell = (update: Update, to: Iterable<ServerResponse> = viewers): void => {
    for (const viewer of to) viewer.write(`data: ${JSON.stringify(update)}\n\n`);
  };

  const film = (page: WebContents): void => {
    page.once("destroyed", () => pictures.delete(page.id));
    // Fails only for a page that has gone.
    filmPage(page, (picture) => {
      pictures.set(page.id, picture);
      tell({ page: page.id, picture });
    }).catch(() => undefined);
  };
  WebContents.all.forEach(film);
  app.on("web-contents-created", (_event, page: WebContents) => film(page));
  desk.on("shown", (notice) => tell({ notice }));
  desk.on("menu", (menu) => tell({ contextMenu: commandsOf(menu) }));
  // The layout is polled and compared as text, so a change reaches the viewers within about 50 ms
  // and an unchanged layout isn't sent again.
  const watchingLayout = setInterval(() => {
    const now = currentLayout();
    if (JSON.stringify(now) !== layout) tell({ layout: now });
    layout = JSON.stringify(now);
  }, 50);

  const server = createServer(async (request, response) => {
    if (request.url === path) return response.writeHead(200, { "Content-Type": "text/html" }).end(screenPage);
    if (request.url !== `${path}/live`) return response.writeHead(404).end();
    if (request.method === "POST") {
      // The gestures of one request are applied in their order. The first that throws drops the
      // rest of that request, but the request is still answered.
      try {
        for (const gesture of JSON.parse(await text(request))) act(gesture);
      } catch (error) {
        console.warn("[stand-in] a gesture was lost:", error);
      }
      return response.end();
    }
    viewers.add(response.writeHead(200, { "Content-Type": "text/event-stream" }));
    response.on("close", () => viewers.delete(response));
    // A new viewer gets the whole state at once, because the interval tells only of changes and a
    // page at rest may send no new frame.
    tell({ layout: currentLayout() }, [response]);
    for (const [page, picture] of pictures) tell({ page, picture }, [response]);
  });
  app.once("will-quit", () => {
    clearInterval(watchingLayout);
    tell({ ended: true });
    // An event stream has no end of its own, and a closing server waits for its open connections,
    // so the streams are ended before it.
    for (const viewer of viewers) viewer.end();
    viewers.clear();
    server.close();
  });
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await once(server.listen(0, "127.0.0.1"), "listening");
  const address = server.address();
  return `http://127.0.0.1:${typeof address === "object" ? address?.port : address}${path}`;
}

async function filmPage(page: WebContents, show: (picture: string) => void): Promise<void> {
  const { devtools } = await page.driver;
  // Listens before the film starts, so that the first frame isn't missed.
  devtools.on("Page.screencastFrame", ({ data, sessionId }) => {
    show(data);
    // Chromium holds back further frames until earlier ones are acknowledged, so the film would
    // stop without this.
    devtools.send("Page.screencastFrameAck", { sessionId }).catch(() => undefined);
  });
  await devtools.send("Page.startScreencast", { format: "jpeg", quality: 92 });
}

/** What can be chosen, without the commands that are the system's own. */
const commandsOf = (menu: Menu | undefined): string[] =>
  menu?.items.filter(({ enabled, isCommand }) => enabled && isCommand).map(({ name }) => name) ?? [];

/**
 * Lists the layers from back to front: the window's own page at 0, 0, then its visible views at
 * their bounds. Without a focused window the layers are empty.
 */
function currentLayout(): Layout {
  const window = BrowserWindow.getFocusedWindow();
  const views = window?.contentView.children.filter((view) => view.getVisible()) ?? [];
  return {
    menus: desk.menuBar?.items.map(({ name, submenu }) => ({ name, commands: commandsOf(submenu) })) ?? [],
    windows: BrowserWindow.getAllWindows().map(({ id, webContents }) => ({ id, title: webContents.getTitle() })),
    frontWindow: window?.id,
    layers: [
      ...(window ? [{ page: window.webContents.id, x: 0, y: 0 }] : []),
      ...views.map((view) => ({ page: view.webContents.id, ...view.getBounds() })),
    ],
  };
}

/**
 * Tells the kinds of gesture apart by the key they carry. A command goes to the newest context
 * menu or to the menu bar.
 */
function act(gesture: Gesture): void {
  if ("size" in gesture) BrowserWindow.getFocusedWindow()?.setBounds(gesture.size);
  else if ("command" in gesture) (gesture.inContext ? desk.contextMenus.at(-1) : desk.menuBar)?.choose(gesture.command);
  else if ("window" in gesture)
    BrowserWindow.getAllWindows()
      .find(({ id }) => id === gesture.window)
      ?.focus();
  else {
    // Page ids start at 1, so a missing page is the one case that falls back to the focused page.
    const page = gesture.page ? WebContents.all.get(gesture.page) : WebContents.focused;
    if (!page || page.isDestroyed()) return;
    // The press moves the focus first, so that later gestures without a page, such as typed keys,
    // go to the page just clicked.
    if (gesture.input.type === "mouseDown") page.focus();
    page.sendInputEvent(gesture.input);
  }
}
