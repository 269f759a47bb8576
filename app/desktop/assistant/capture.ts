// Pictures of a tab as the user would see it without the assistant's own panel.
import type { NativeImage, WebContents } from "electron";
import { inPage, unlessClosed } from "./in-page";

/** Larger pictures are made smaller before the model sees them, and its coordinates would no longer fit. */
const LONGEST_SIDE = 1568;
const CLOSED = "tab was closed before screenshot could be captured";

interface Screenshot {
  /** A PNG in base64. */
  png: string;
  /** Pixels of the picture for each pixel of the page. */
  scale: number;
}

/** How many captures and clicks of a page need its panel out of the way at this moment. */
const hidings = new WeakMap<WebContents, number>();

export async function captureTab(page: WebContents): Promise<Screenshot> {
  return withoutPanel(page, async () => {
    const image = await unlessClosed(page, () => page.capturePage(), CLOSED);
    return asScreenshot(image);
  });
}

/** Runs some work while the panel is invisible and out of reach; the last of several brings it back. */
export async function withoutPanel<Result>(page: WebContents, work: () => Promise<Result>): Promise<Result> {
  if (page.isDestroyed()) throw new Error(CLOSED);
  const already = hidings.get(page) ?? 0;
  hidings.set(page, already + 1);
  try {
    if (already === 0) await setPanelHidden(page, true);
    return await work();
  } finally {
    const left = (hidings.get(page) ?? 1) - 1;
    if (left > 0) hidings.set(page, left);
    else {
      hidings.delete(page);
      await setPanelHidden(page, false);
    }
  }
}

async function setPanelHidden(page: WebContents, isHidden: boolean): Promise<void> {
  await inPage(page, hidePanel, isHidden).catch(() => undefined);
}

/** Runs in the page. Answers once it has been drawn that way; a page in the background draws nothing. */
function hidePanel(isHidden: boolean): Promise<void> | void {
  const id = "__ksa-panel-hider";
  const known: (HTMLElement & { focused?: HTMLElement | null }) | null = document.getElementById(id);
  if (!isHidden) {
    known?.remove();
    // What can't be seen loses the focus; the user may have been writing to the assistant.
    if (document.activeElement === document.body) known?.focused?.focus({ preventScroll: true });
    return;
  }
  const style = known ?? document.createElement("style");
  const focused = document.activeElement?.closest("[data-ksa-panel]") && document.activeElement;
  Object.assign(style, { id, focused });
  // A panel that fills the window has hidden the page and stopped its scrolling.
  style.textContent = `[data-ksa-panel], [data-ksa-panel] * { visibility: hidden !important; }
    body:has([data-docked-panel="full"]) { overflow: auto !important; }
    #container { visibility: visible !important; }`;
  document.head.append(style);
  return new Promise((drawn) => {
    requestAnimationFrame(() => requestAnimationFrame(() => drawn()));
    setTimeout(drawn, 100);
  });
}

function asScreenshot(image: NativeImage): Screenshot {
  const { width, height } = image.getSize();
  if (image.isEmpty() || width === 0) throw new Error("The tab has not drawn anything yet. Try again.");
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const png = image.toPNG();
  // On a dense screen the picture has more pixels than the page.
  const isRightSize = png.readUInt32BE(16) === size.width;
  return { png: (isRightSize ? png : image.resize(size).toPNG()).toString("base64"), scale };
}
