// Starts and ends the assistant's runs for the dashboard's tabs, and answers the channels of their panels.
import { randomInt } from "node:crypto";
import { join } from "node:path";
import { app, type WebContents } from "electron";
import { answerTab, hearTab, tellTab } from "../page-channels";
import { markAsking } from "../tabs";
import type { AgentRun } from "./agent-run";
import { type AuditLog, AuditLogs, RUN_ID } from "./audit-log";
import { isRecord } from "../../../src/assistant/protocol/outside-value";
import { cleanupTabAgent } from "./page-agent";
import { runAgent } from "./run-loop";
import type { AgentRunRequest, RunEvent } from "../../../src/assistant/protocol/run-records";
import { Waits, type WaitKind } from "../../../src/assistant/protocol/waits";

/**
 * What the host remembers of a run until it has settled. `page` tells whether a request comes from
 * the run's own tab, and `audit` is compared by identity to find the runs of one user.
 */
interface ActiveAgentRun {
  readonly ending: AbortController;
  readonly page: WebContents;
  readonly audit: AuditLog;
}

class RunHost {
  /**
   * Keyed by run id. The key type is `unknown`, so an id sent by a page can be looked up before
   * anything has checked it; a value of another type finds nothing.
   */
  private readonly active = new Map<unknown, ActiveAgentRun>();

  constructor(
    private readonly audits: AuditLogs,
    private readonly waits: Waits,
  ) {}

  /**
   * Answers with the id as soon as the run is under way, not when it ends; all that follows
   * reaches the tab as "agent:event". Nothing is awaited between the two checks and `active.set`,
   * so two requests arriving together can't both pass. An await put in between would break that.
   */
  async start(page: WebContents, request: unknown): Promise<{ runId: string }> {
    if (!isRunRequest(request)) throw new Error("agent:start requires { prompt, apiBase }");
    // A cancelled run still counts here until `runAgent` has settled, because cancelling aborts
    // its signal but leaves its entry in the map.
    if ([...this.active.values()].some((run) => run.page === page))
      throw new Error("Another agent run is already active on this tab. Cancel it first.");
    const id = runIdOf(request);
    if (this.active.has(id))
      throw new Error(`runId ${id} is already in use by another active run. Retry with a fresh id.`);

    const ending = new AbortController();
    const end = (): void => ending.abort();
    const audit = this.audits.of(request.userId);
    this.active.set(id, { ending, page, audit });
    // A tab that closes aborts its run. The abort listener below takes this handler off again, so
    // a tab that sees many runs doesn't gather one handler for each.
    page.once("destroyed", end);
    ending.signal.addEventListener("abort", () => {
      if (!page.isDestroyed()) page.off("destroyed", end);
    });

    // The log is begun before `runAgent` starts, so the run's events are recorded after it.
    await audit.begin(id, request.prompt);
    let known: string | undefined;
    const run: AgentRun = {
      id,
      request,
      page,
      signal: ending.signal,
      waits: this.waits,
      tell: this.teller(id, page, audit),
      // Repeated and empty ids are dropped, so the tab hears of a conversation once until its id
      // changes. This goes straight to the tab and past `teller`, which is why the audit log has
      // no "conversation" event.
      onProgress({ conversationId }) {
        if (!conversationId || conversationId === known) return;
        known = conversationId;
        tellTab(page, "agent:event", { type: "conversation", conversationId, runId: id });
      },
    };
    // Not awaited, so that `start` can answer at once. When the run settles, however it went, its
    // id and tab become free. `end()` also aborts the signal of a run that finished normally: the
    // listeners that hang on it, here and in the run loop, do their cleaning up then.
    void runAgent(run).finally(() => {
      this.active.delete(id);
      void cleanupTabAgent(page);
      void audit.close(id);
      end();
    });
    return { runId: id };
  }

  /**
   * An unknown id is passed over in silence. The entry itself is removed later, when the run
   * settles.
   */
  cancel(runId: unknown): void {
    this.active.get(runId)?.ending.abort();
  }

  /** Hands on what the user answers in the run's own tab. */
  settle(kind: WaitKind, page: WebContents, runId: unknown, toolId: unknown, answer: unknown): void {
    // An answer counts only if it comes from the tab the run works in. Another tab that knows both
    // ids still can't approve anything.
    if (typeof runId !== "string" || typeof toolId !== "string" || this.active.get(runId)?.page !== page) return;
    this.waits.answer(kind, runId, toolId, answer);
    // Asked anew instead of set to false, since the run may still be waiting for something else.
    markAsking(page, this.waits.isWaiting(runId));
  }

  /** Ends the runs of a user, and deletes them with all that went before. */
  async forget(userId: unknown): Promise<void> {
    // The runs are found by comparing log objects, which relies on `of` giving the same object for
    // the same user. They are aborted before their log is deleted.
    const audit = this.audits.of(userId);
    for (const run of this.active.values()) if (run.audit === audit) run.ending.abort();
    await audit.forget();
  }

  /**
   * Called once per run, so the set of settled tools belongs to that run alone. What passes goes
   * to the log first and then to the tab, in the same order.
   */
  private teller(runId: string, page: WebContents, audit: AuditLog): (event: RunEvent) => void {
    const settledTools = new Set<string>();
    return (event) => {
      // An approval that ran out has its result already, which says more than the refusal that follows from it.
      if (event.type === "tool_result") {
        // The first result of a tool call wins. A second one for the same id reaches neither the
        // log nor the tab.
        if (settledTools.has(event.toolId)) return;
        settledTools.add(event.toolId);
      }
      // `runId` stands after the spread, so it replaces one that the event may carry.
      audit.record({ ...event, runId });
      tellTab(page, "agent:event", { ...event, runId });
      markAsking(page, this.waits.isWaiting(runId));
    };
  }
}

export function registerAgentIpc(): void {
  // One set of logs and one `Waits` serve all tabs, which is why a run id must be unique across
  // them and not just within a tab.
  const audits = new AuditLogs(join(app.getPath("userData"), "agent-runs"));
  const host = new RunHost(audits, new Waits());
  audits.deleteUnnamed().catch((failure) => console.error("[agent-audit] deleting old runs failed:", failure));

  const restricted = new Error("Agent is restricted to Kestrune dashboard tabs");
  // The last argument is what a page that is no dashboard tab gets: here an error, further down an
  // empty list or null.
  answerTab("agent:start", (page, request) => host.start(page, request), restricted);
  hearTab("agent:cancel", (_page, runId) => host.cancel(runId));

  // The three arguments are the same for each channel, so only the kind of wait is fixed
  // beforehand.
  const settle = (kind: WaitKind) => (page: WebContents, runId: unknown, toolId: unknown, answer: unknown) =>
    host.settle(kind, page, runId, toolId, answer);
  hearTab("agent:approve", settle("approval"));
  hearTab("agent:user-input-response", settle("input"));
  hearTab("agent:user-question-response", settle("question"));
  hearTab("agent:sca-response", settle("sca"));

  answerTab("agent:list-past-runs", (_page, userId) => audits.of(userId).list(), []);
  answerTab(
    "agent:read-past-run",
    (_page, runId, userId) => (typeof runId === "string" ? audits.of(userId).read(runId) : null),
    null,
  );
  answerTab("agent:forget-past-runs", (_page, userId) => host.forget(userId));
  // Conversations are the server's; the shell holds nothing to clear.
  hearTab("agent:clear-conversation", () => undefined);
}

/** The other fields are checked where they are used, or by the server that they go to. */
function isRunRequest(request: unknown): request is AgentRunRequest {
  return isRecord(request) && typeof request.prompt === "string" && typeof request.apiBase === "string";
}

function runIdOf({ runId }: AgentRunRequest): string {
  // The id names the run's folder on the disk, so one that doesn't match `RUN_ID` is replaced and
  // not refused: "../../elsewhere" becomes "run-", the time in milliseconds, "-" and a number from
  // 0 to 999999999.
  return typeof runId === "string" && RUN_ID.test(runId) ? runId : `run-${Date.now()}-${randomInt(1e9)}`;
}
