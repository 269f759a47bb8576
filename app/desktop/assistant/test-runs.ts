// For the assistant's browser tests: the shell around one small page, signed in, with a script for each run.
import { randomUUID } from "node:crypto";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { teachAssistant } from "../../../local-api/assistant/assistant.ts";
import { clientTool, type Script } from "../../../local-api/assistant/assistant-scripts.ts";
import { DEMO } from "../../../local-api/seed.ts";
import type { DesktopBridge } from "../bridges/tab-bridge";
import { scratchFolder, startShell, until, type ShellOptions, type TestShell, type TestTab } from "../test-shell";
import type { AgentRunRequest, AgentStreamEvent, PlainRecord } from "../../../src/assistant/protocol/run-records";

/**
 * A type for the bridge's global in the page. In the test process it has no value, so only
 * functions that are run in the page may use it.
 */
declare const desktop: DesktopBridge;

/**
 * The script reaches elements through the globals that browsers make of ids. The name field is the
 * exception and is queried, because `name` is already a property of the window. The password is
 * filled in from the start, and the red panel covers the window from 300 pixels down, so what the
 * tests click lies above it.
 */
const PAGE = `<!doctype html><title>Guest list</title>
<body style="margin: 0; height: 3000px">
  <form id="guest" style="padding: 40px">
    <label>Name <input id="name"></label>
    <label>Password <input id="password" type="password" value="open-sesame"></label>
    <label>Ticket <select id="ticket"><option value="1">Standing</option><option value="2">Balcony</option></select></label>
    <button id="add">Add guest</button>
  </form>
  <output id="added"></output>
  <aside data-ksa-panel style="position: fixed; inset: 300px 0 0 0; background: red"><input id="prompt"></aside>
  <script>
    guest.onsubmit = (event) => {
      event.preventDefault();
      added.value += document.querySelector("#name").value + " in " + ticket.value + ";";
    };
  </script>`;

/** Whose runs they are. */
export const USER = "ada";
export const SESSION_ENTRY = "__cookie_shim__:D-DL-WSXFVNOGV";

/**
 * Signs in without the login form: a session is added to the server's world and its id put into
 * the page's storage. That happens before the panel is returned, so the first run finds it there.
 */
export async function startAssistantShell(options: ShellOptions = {}): Promise<{ shell: TestShell; panel: Panel }> {
  const pages = scratchFolder();
  writeFileSync(join(pages, "index.html"), PAGE);
  // The options come last, so a test that gives its own `pages` replaces the guest list.
  const shell = await startShell({ pages, ...options });
  const tab = await shell.tab();
  const { users, sessions } = shell.server.world;
  const [user] = users.all(({ email }) => email === DEMO.email);
  const session = sessions.add({ id: randomUUID(), userId: user!.id, pendingTwoFactor: false });
  // The function runs in the page and can't see this scope, so key and value are handed over as
  // its argument.
  await tab.page.evaluate(({ key, value }) => localStorage.setItem(key, JSON.stringify({ value })), {
    key: SESSION_ENTRY,
    value: session.id,
  });
  return { shell, panel: await Panel.in(shell, tab) };
}

type Agent = DesktopBridge["agent"];
type EventOf<Type> = Extract<AgentStreamEvent, { type: Type }>;

/** Does in a tab what the assistant's panel does, through the same bridge. */
export class Panel {
  readonly events: AgentStreamEvent[] = [];
  /**
   * The place in `events` up to which `next` has read. The list itself is never shortened, so
   * `outcome` can still go through all of it.
   */
  private read = 0;

  /**
   * Private, because a panel without the listeners that `in` attaches would hear nothing.
   */
  private constructor(
    private readonly shell: TestShell,
    readonly page: TestTab["page"],
  ) {}

  static async in(shell: TestShell, { page }: TestTab): Promise<Panel> {
    const panel = new Panel(shell, page);
    // Exposed before anyone listens, as the listener calls it by this name in the page.
    await page.exposeFunction("heard", (event: AgentStreamEvent) => void panel.events.push(event));
    const listen = () => void desktop.agent.onEvent((event) => Reflect.get(window, "heard")(event));
    // Inserts the function's source text into the script, so `listen` may not use variables from
    // around it. This line serves documents loaded later; the next one serves the document that is
    // already there.
    await page.addInitScript(`addEventListener("DOMContentLoaded", ${listen})`);
    await page.evaluate(listen);
    return panel;
  }

  call<Name extends Exclude<keyof Agent, "onEvent">>(
    name: Name,
    ...args: Parameters<Agent[Name]>
  ): Promise<Awaited<ReturnType<Agent[Name]>>> {
    // The arguments travel as JSON inside the expression, for example
    // `desktop.agent.cancel(...["run-1-2"])`. That leaves no way to pass a function, hence no
    // "onEvent", and drops properties that are undefined.
    return this.page.evaluate(`desktop.agent.${name}(...${JSON.stringify(args)})`);
  }

  /** Starts a run of a prompt that the local assistant knows, or of a script. Answers its id. */
  async start(what: string | Script, request: Partial<AgentRunRequest> = {}): Promise<string> {
    const { world, url } = this.shell.server;
    // The local assistant finds a script by its prompt. A random one keeps scripts apart, and it
    // must be taught before the run starts.
    const prompt = typeof what === "string" ? what : (request.prompt ?? randomUUID());
    if (typeof what !== "string") teachAssistant(world, prompt, what);
    // `request` comes last, so a test can replace each default, such as `apiBase`, or add a
    // `runId`.
    return (await this.call("start", { userId: USER, prompt, apiBase: url, cdnUrl: `${url}/`, ...request })).runId;
  }

  /** The next event of a kind, after those that were waited for already. */
  next<Type extends AgentStreamEvent["type"]>(type: Type): Promise<EventOf<Type>> {
    // `until` tries again as long as this throws, and the message lists the events that came
    // instead.
    return until(() => {
      const event = this.events.slice(this.read).find((each): each is EventOf<Type> => each.type === type);
      if (!event) throw new Error(`No "${type}" after ${this.events.map((each) => each.type).join(", ")}`);
      // Skips what came before the match too: a match at index 4 moves the place to 5, and an
      // earlier event can no longer be waited for.
      this.read = this.events.indexOf(event) + 1;
      return event;
    });
  }

  async decide(approved: boolean): Promise<EventOf<"awaiting_approval">> {
    const asked = await this.next("awaiting_approval");
    await this.call("approve", asked.runId, asked.toolId, approved);
    return asked;
  }

  /** Waits for the run's end, and answers what its tools and the assistant said. */
  async outcome() {
    const { runId, reason } = await this.next("done");
    // A panel hears all runs of its tab, so the events are narrowed to the run that has just
    // ended. The text is put together from its pieces in the order of arrival.
    const events = this.events.filter((event) => event.runId === runId);
    return {
      reason,
      results: events.filter((event) => event.type === "tool_result"),
      error: events.find((event) => event.type === "error")?.message,
      text: events.map((event) => (event.type === "text_delta" ? event.text : "")).join(""),
    };
  }

  async middleOf(selector: string): Promise<[number, number]> {
    // The box is null for an element that isn't visible, and the test then fails here.
    const { x, y, width, height } = (await this.page.locator(selector).boundingBox())!;
    // Whole pixels: a box at 40, 50 that is 101 wide and 20 high gives [91, 60].
    return [Math.round(x + width / 2), Math.round(y + height / 2)];
  }
}

/** A script that calls these tools one after the other. */
export const inTurn = (...calls: [name: string, input?: PlainRecord][]): Script =>
  function* () {
    // The results are dropped, so the script goes on after a call that failed.
    for (const [name, input] of calls) yield* clientTool(name, input);
  };
