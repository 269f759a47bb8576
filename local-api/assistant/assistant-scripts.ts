// What the local assistant does. A script yields the stream's frames, and is handed the client's answer where it asked.
import { randomUUID } from "node:crypto";
import type { PlainRecord } from "../../src/assistant/protocol/run-records.ts";
import type { AgentTurnBody, PauseAnswer, TurnFrames } from "../../src/assistant/protocol/turn-protocol.ts";
import { roleOn } from "../teams.ts";
import type { UserRow, World } from "../world.ts";

export type Frame = { [Name in keyof TurnFrames]: { event: Name; data: TurnFrames[Name] } }[keyof TurnFrames];
export type Steps<Result = void> = Generator<Frame, Result, PauseAnswer | undefined>;
export type Script = (scene: { turn: AgentTurnBody; user: UserRow; world: World }) => Steps;
export type ToolAnswer = Extract<PauseAnswer, { ok: boolean }>;

const newToolId = (): string => `tool_${randomUUID().slice(0, 8)}`;

export function* say(text: string): Steps {
  for (const word of text.split(/(?<= )/)) yield { event: "text_delta", data: { text: word } };
}

/** A tool of the client's, which asks the user first when a reason for that is given. */
export function* clientTool(tool_name: string, input: PlainRecord = {}, approval_reason?: string): Steps<ToolAnswer> {
  const tool_id = newToolId();
  const answer = yield { event: "client_tool", data: { tool_id, tool_name, input, approval_reason } };
  return answer && "ok" in answer ? answer : { tool_id, ok: false, error: "The client gave no result." };
}

interface Conditions {
  /** Why the user has to approve it. */
  approval?: string;
  /** The user whom the bank wants to know again. */
  bankCheckOf?: UserRow;
}

/** A tool of the server's own. Whether it ran. */
export function* serverTool(
  tool_name: string,
  input: PlainRecord,
  work: () => PlainRecord,
  conditions: Conditions = {},
): Steps<boolean> {
  const call = { tool_id: newToolId(), tool_name };
  yield { event: "tool_use", data: { ...call, input } };
  const error = yield* unmet(conditions, { ...call, input });
  const result = error ? { success: false, error } : { success: true, data: work() };
  yield { event: "tool_result", data: { ...call, result } };
  return result.success;
}

function* unmet({ approval, bankCheckOf }: Conditions, call: TurnFrames["tool_use"]): Steps<string | undefined> {
  if (approval) {
    const answer = yield { event: "approval", data: { ...call, reason: approval } };
    if (!(answer && "approved" in answer && answer.approved)) return "The user did not approve this.";
  }
  if (bankCheckOf) {
    const data = { tool_id: call.tool_id, sca_session_code: randomUUID(), user_email: bankCheckOf.email };
    const answer = yield { event: "sca", data };
    if (!(answer && "sca" in answer && answer.sca.status === "verified")) return "The bank's check was not passed.";
  }
  return undefined;
}

const eventsOf = (world: World, user: UserRow) => world.events.all(({ id }) => !!roleOn(world, user.id, "event", id));

const scripts: [RegExp, Script][] = [
  [
    /\bfail\b/i,
    function* () {
      yield* say("Let me see. ");
      yield { event: "error", data: { message: "The assistant is overloaded. Try again in a moment." } };
    },
  ],
  [
    /\b(look|screenshot)\b/i,
    function* () {
      const { ok, error } = yield* clientTool("computer", { action: "screenshot" });
      yield* say(ok ? "I have had a look at this tab." : `I can't see this tab: ${error}`);
    },
  ],
  [
    /\bvideo\b/i,
    function* () {
      const input = { campaign_id: 1, copy_source_ad_id: 1, idempotency_key: randomUUID() };
      const { ok, error } = yield* clientTool("upload_meta_ads_video_import", input);
      yield* say(ok ? "Your video is in the campaign, ready for your review." : String(error));
    },
  ],
  [
    /\b(upload|image)\b/i,
    function* () {
      const { ok, data, error } = yield* clientTool("upload_image");
      yield* say(ok ? `Your image is at ${String(data?.image_url)}` : String(error));
    },
  ],
  [
    /\bask\b/i,
    function* () {
      const options = [{ label: "Friday" }, { label: "Saturday", description: "Usually sells best" }];
      const { ok, summary } = yield* clientTool("ask_user_question", {
        header: "Day",
        question: "Which day?",
        options,
      });
      yield* say(ok ? `You chose: ${summary}` : "We can decide that later.");
    },
  ],
  [
    /\bemail\b/i,
    function* () {
      const input = { audience: "ticket_holders", subject: "Doors open at seven" };
      const approval = "This goes to everyone who holds a ticket.";
      const isSent = yield* serverTool("send_email", input, () => ({ summary: "Sent" }), { approval });
      yield* say(isSent ? "The email is on its way." : "I have sent nothing.");
    },
  ],
  [
    /\bpay\b/i,
    function* ({ user }) {
      const conditions = { approval: "This moves money out of your account.", bankCheckOf: user };
      const input = { recipient: "Harbour Sound Ltd", amount: "250.00", currency: "GBP" };
      const isPaid = yield* serverTool("create_transfer", input, () => ({ summary: "Paid" }), conditions);
      yield* say(isPaid ? "The payment is made." : "I have paid nothing.");
    },
  ],
  [
    /\bchart\b/i,
    function* ({ world, user }) {
      const events = eventsOf(world, user);
      const data = world.brands
        .all(({ id }) => !!roleOn(world, user.id, "brand", id))
        .map(({ id, displayName }) => ({ name: displayName, value: events.filter((e) => e.ownerId === id).length }));
      const chart = { type: "donut", title: "Events by brand", data };
      yield* serverTool("render_chart", { title: chart.title }, () => ({ summary: chart.title, chart }));
      yield* say("Here is how your events are spread.");
    },
  ],
];

const introduce: Script = function* ({ world, user }) {
  const { length } = eventsOf(world, user);
  yield { event: "thinking", data: { text: "The events come first." } };
  yield* serverTool("list_events", {}, () => ({ summary: `${length} events` }));
  yield* say(
    `You have ${length} events. I am the local assistant and follow a script: tell me to **look**, **ask**, draw a **chart**, ` +
      "send an **email**, **pay**, upload an **image** or a **video**, or to **fail**.",
  );
};

export const builtInScript = (prompt: string): Script =>
  scripts.find(([words]) => words.test(prompt))?.[1] ?? introduce;
