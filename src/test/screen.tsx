// Screen tests: the whole application against the local API, in one process. No build, no port, no browser.
import { onlineManager } from "@tanstack/react-query";
import { act, cleanup, configure, fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import userEvent, { type UserEvent } from "@testing-library/user-event";
import { Provider } from "react-redux";
import { expect, onTestFinished, vi } from "vitest";
import { AppRoot } from "@/app/AppRoot";
import { openTokenDoor } from "@/app/TokenDoor";
import { guardCacheAcrossUsers } from "@/app/services/cache-user-guard";
import { startTranslations } from "@/i18n/config";
import { removeCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { queryClient } from "@/kernel/cache/query-client";
import { isLinkPage } from "@/kernel/link-pages";
import { createStore, type AppStore } from "@/kernel/store/store";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { DEMO } from "../../local-api/seed.ts";
import { World } from "../../local-api/world.ts";
import { connectLocalApi, type Network, type NetworkOptions } from "./network";

const PATIENCE = 10_000;
// A file's first page is compiled while the test waits for it.
const FIRST_PAGE_PATIENCE = 40_000;

let translations: Promise<void> | undefined;

export interface ScreenOptions extends NetworkOptions {
  /** One of the local API's `USERS`, or "visitor" for nobody. The owner when left out. */
  as?: { email: string } | "visitor";
  /** A world that the test has prepared, or that an earlier screen has left. */
  world?: World;
  /** Runs before the first request, such as to fail one of those that the page opens with. */
  before?: (network: Network) => void;
}

export interface OpenScreen extends Network {
  world: World;
  user: UserEvent;
  store: AppStore;
}

/** Opens an address in a fresh browser's state, in place of the screen before. Answers once its page is drawn. */
export async function openScreen(path: string, options: ScreenOptions = {}): Promise<OpenScreen> {
  const { as = DEMO, world = new World(), before } = options;
  closeScreen();
  onTestFinished(closeScreen);
  configure({ asyncUtilTimeout: PATIENCE, getElementError: describeScreen });
  await (translations ??= startTranslations());

  const network = connectLocalApi(world, options);
  before?.(network);
  if (as !== "visitor") setCookie(SESSION_COOKIE, openSession(world, as.email));
  countWalkthroughsAsSeen();
  addEventListener("click", submitFromOutside);
  history.replaceState(null, "", path);
  const store = createStore();
  guardCacheAcrossUsers(store, queryClient);
  render(<Provider store={store}>{isLinkPage(location.pathname) ? openTokenDoor() : <AppRoot />}</Provider>);
  await waitFor(() => expect(document.querySelector("h1"), `a heading at ${path}`).not.toBeNull(), {
    timeout: FIRST_PAGE_PATIENCE,
  });
  return { ...network, world, store, user: userEvent.setup({ delay: null }) };
}

/** Replaces what the fields with these labels hold. A label's mark for "required" needn't be given. */
export async function fill(texts: Record<string, string>, inside: HTMLElement = document.body): Promise<void> {
  const user = userEvent.setup({ delay: null });
  for (const [label, text] of Object.entries(texts)) {
    const isLabel = (found: string) => found.replace(/\s*\*$/, "") === label;
    await user.clear(await within(inside).findByLabelText(isLabel, { selector: "input, textarea" }));
    if (text) await user.paste(text);
  }
}

/** Clicks a button once it is there and enabled. */
export async function press(name: string | RegExp, inside: HTMLElement = document.body): Promise<void> {
  const button = await within(inside).findByRole("button", { name });
  await waitFor(() => expect(button.matches(":disabled, [aria-disabled=true]"), `${name} is disabled`).toBe(false));
  await userEvent.click(button, { delay: null });
}

/** Picks an option of the select with this label. */
export async function choose(label: string | RegExp, option: string | RegExp, inside = document.body): Promise<void> {
  await userEvent.click(await within(inside).findByRole("combobox", { name: label }), { delay: null });
  await userEvent.click(await screen.findByRole("option", { name: option }), { delay: null });
}

/** The row of a table or a list in which a text stands. */
export const rowOf = (text: string): Promise<HTMLElement> =>
  waitFor(() => {
    const rows = screen.getAllByText(text).map((found) => found.closest<HTMLElement>("tr, [role=row], li"));
    return rows.find((row) => row) ?? expect.fail(`${text} stands in no row`);
  });

/** Gives a file to the uploader on top, once there is one. A text editor behind it has a file input too. */
export async function chooseFile(name: string, content: BlobPart): Promise<void> {
  await waitFor(() => expect(document.querySelector("input[type=file]"), "an uploader").not.toBeNull());
  const uploader = [...document.querySelectorAll("input[type=file]")].at(-1)!;
  fireEvent.change(uploader, { target: { files: [new File([content], name)] } });
}

/** What the pages hear when the connection goes, or comes back. After the test it is there again. */
export function loseConnection(isLost = true): void {
  if (isLost) onTestFinished(() => loseConnection(false));
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(!isLost);
  act(() => void dispatchEvent(new Event(isLost ? "offline" : "online")));
  // It hears the browser only while a page stands, and is shared by all files of a worker.
  onlineManager.setOnline(!isLost);
}

/** The dialog on top. */
export const findDialog = async (): Promise<HTMLElement> => (await screen.findAllByRole("dialog")).at(-1)!;

function closeScreen(): void {
  cleanup();
  queryClient.clear();
  for (const { id } of shownToasts()) closeToast(id);
  removeCookie(SESSION_COOKIE);
  localStorage.clear();
  sessionStorage.clear();
}

function openSession(world: World, email: string): string {
  const [user] = world.users.all((each) => each.email === email);
  if (!user) throw new Error(`The local API has no user ${email}`);
  return world.sessions.create({ userId: user.id, pendingTwoFactor: false }).id;
}

function countWalkthroughsAsSeen(): void {
  // Not on the prototype: happy-dom binds a storage's methods when they are first used.
  const spy = vi.spyOn(localStorage, "getItem");
  spy.mockImplementation((key) =>
    key.startsWith("__walkthrough_seen__:") ? "1" : Storage.prototype.getItem.call(localStorage, key),
  );
  onTestFinished(() => spy.mockRestore());
}

// React doesn't hear happy-dom submit a form from a button that stands outside it.
function submitFromOutside(click: MouseEvent): void {
  const button = click.target instanceof Element ? click.target.closest("button[type=submit][form]") : null;
  const form = [...document.forms].find(({ id }) => id === button?.getAttribute("form"));
  if (!form || click.defaultPrevented) return;
  click.preventDefault();
  fireEvent.submit(form);
}

// The markup of a whole dashboard is slow to print and tells less than its words.
function describeScreen(message: string | null): Error {
  const shown = [...document.querySelectorAll("main, [role=dialog], [role=alert], [aria-live]")].map(
    (each) => each.textContent,
  );
  const [reason] = (message ?? "").split(/\n\n(?:Here are|Ignored nodes|At \/)/);
  return new Error(`${reason}\n\nAt ${location.pathname} the screen reads:\n${shown.join("\n").slice(0, 2000)}`);
}
