// The assistant's event stream. No model stands behind it: a script is chosen by the words of the prompt.
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { streamSSE } from "hono/streaming";
import type { AgentResumeBody, AgentTurnBody, PauseAnswer } from "../../src/assistant/protocol/turn-protocol.ts";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import type { Frame, Script, Steps } from "./assistant-scripts.ts";
import { conversationFor, remember, type ConversationRow } from "./conversations.ts";
import { scriptFor } from "./repertoire.ts";
import type { World } from "../world.ts";

interface RunRow {
  id: string;
  userId: string;
  steps: Steps;
  conversation: ConversationRow;
  /** The tool whose answer the run has paused for. */
  awaited: string | null;
  usage: { input_tokens: number; output_tokens: number };
}

const taughtScripts = table<{ id: string; script: Script }>();

const runs = table<RunRow>();

/** From now on this very prompt is answered by this script. */
export function teachAssistant(world: World, prompt: string, script: Script): void {
  taughtScripts(world).add({ id: prompt, script });
}

export function addAssistantRoutes({ app, world }: Api): void {
  function begin(c: Context, turn: AgentTurnBody, ...first: Frame[]): Response {
    const user = userOf(c, world);
    const script = taughtScripts(world).find(turn.prompt)?.script ?? scriptFor(turn);
    const conversation = conversationFor(world, user, turn.conversation_id);
    conversation.messages.push({ role: "user", content: [{ type: "text", text: turn.prompt }] });
    const run = runs(world).add({
      id: randomUUID(),
      userId: user.id,
      steps: script({ turn, user, world }),
      conversation,
      awaited: null,
      usage: { input_tokens: tokensOf(turn.prompt), output_tokens: 0 },
    });
    return stream(
      c,
      [{ event: "run", data: { run_id: run.id, conversation_id: conversation.id } }, ...first],
      play(run),
    );
  }

  app.post("/api/me/agent/stream", async (c) => {
    userOf(c, world);
    const turn = await c.req.json<AgentTurnBody>();
    if (typeof turn.prompt !== "string")
      throw new Refusal(422, "Validation failed", { fields: { prompt: "Required" } });
    return begin(c, turn);
  });

  // Nothing here understands speech: a recording that is a text says that text, and any other asks how it went.
  app.post("/api/me/agent/voice", async (c) => {
    userOf(c, world);
    const form = await c.req.formData();
    const audio = form.get("audio");
    if (!audio || typeof audio === "string" || !audio.size) throw new Refusal(422, "No speech was heard");
    const prompt = audio.type.startsWith("text/") ? await audio.text() : "How did it go?";
    const [context, attachments] = ["context", "attachments"].map(
      (name) => JSON.parse(String(form.get(name))) ?? undefined,
    );
    const turn = {
      prompt,
      context,
      attachments,
      stage: String(form.get("stage")),
      conversation_id: form.get("conversation_id")?.toString(),
    };
    return begin(c, turn, { event: "transcript", data: { text: prompt } });
  });

  app.post("/api/me/agent/:id/resume_stream", async (c) => {
    const user = userOf(c, world);
    const { answers } = await c.req.json<Partial<AgentResumeBody>>();
    const run = runs(world).find(c.req.param("id"));
    if (run?.userId !== user.id) throw new Refusal(404, "There is no such run");
    const answer = answers?.find(({ tool_id }) => tool_id === run.awaited);
    if (!answer) throw new Refusal(422, "The run waits for another answer");
    run.awaited = null;
    remember(run.conversation, answer);
    return stream(c, play(run, answer));
  });

  /** The script's frames up to its end, or to the next thing that it needs of the client. */
  function* play(run: RunRow, answer?: PauseAnswer): Generator<Frame> {
    for (let step = run.steps.next(answer); !step.done; step = run.steps.next()) {
      const frame = step.value;
      run.usage.output_tokens += tokensOf(JSON.stringify(frame.data));
      remember(run.conversation, frame);
      yield frame;
      if (frame.event === "error") return void runs(world).remove(run.id);
      if (frame.event === "client_tool" || frame.event === "approval" || frame.event === "sca") {
        run.awaited = frame.data.tool_id;
        return yield { event: "pause", data: { usage: run.usage } };
      }
    }
    runs(world).remove(run.id);
    yield { event: "done", data: { reason: "end_turn", usage: run.usage } };
  }
}

const tokensOf = (text: string): number => Math.ceil(text.length / 4);

/** A step is taken only once the frame before it is sent, so that a client who leaves stops the run. */
function stream(c: Context, ...parts: Iterable<Frame>[]): Response {
  return streamSSE(c, async (events) => {
    for (const frames of parts)
      for (const { event, data } of frames) {
        await events.writeSSE({ event, data: JSON.stringify(data) });
        // Words arrive at about a model's pace.
        if (event === "text_delta") await events.sleep(10);
        if (event === "async_dispatch") await events.sleep(400);
        if (events.aborted || c.req.raw.signal.aborted) return;
      }
  });
}
