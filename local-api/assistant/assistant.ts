// The assistant's event stream. No model stands behind it: a script is chosen by the words of the prompt.
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { streamSSE } from "hono/streaming";
import type { AgentResumeBody, AgentTurnBody, PauseAnswer } from "../../src/assistant/protocol/turn-protocol.ts";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import { builtInScript, type Frame, type Script, type Steps } from "./assistant-scripts.ts";
import { feedbackScript } from "./feedback.ts";
import type { World } from "../world.ts";

interface RunRow {
  id: string;
  userId: string;
  steps: Steps;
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
  app.post("/api/me/agent/stream", async (c) => {
    const user = userOf(c, world);
    const turn = await c.req.json<AgentTurnBody>();
    if (typeof turn.prompt !== "string")
      throw new Refusal(422, "Validation failed", { fields: { prompt: "Required" } });
    const builtIn = turn.stage === "feedback_agent" ? feedbackScript : builtInScript(turn.prompt);
    const script = taughtScripts(world).find(turn.prompt)?.script ?? builtIn;
    const run = runs(world).add({
      id: randomUUID(),
      userId: user.id,
      steps: script({ turn, user, world }),
      awaited: null,
      usage: { input_tokens: tokensOf(turn.prompt), output_tokens: 0 },
    });
    const conversation_id = turn.conversation_id ?? randomUUID();
    return stream(c, [{ event: "run", data: { run_id: run.id, conversation_id } }, ...play(run)]);
  });

  app.post("/api/me/agent/:id/resume_stream", async (c) => {
    const user = userOf(c, world);
    const { answers } = await c.req.json<Partial<AgentResumeBody>>();
    const run = runs(world).find(c.req.param("id"));
    if (run?.userId !== user.id) throw new Refusal(404, "There is no such run");
    const answer = answers?.find(({ tool_id }) => tool_id === run.awaited);
    if (!answer) throw new Refusal(422, "The run waits for another answer");
    return stream(c, [...play(run, answer)]);
  });

  /** The script's frames up to its end, or to the next thing that it needs of the client. */
  function* play(run: RunRow, answer?: PauseAnswer): Generator<Frame> {
    for (let step = run.steps.next(answer); !step.done; step = run.steps.next()) {
      const frame = step.value;
      run.usage.output_tokens += tokensOf(JSON.stringify(frame.data));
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

function stream(c: Context, frames: Frame[]): Response {
  return streamSSE(c, async (events) => {
    for (const { event, data } of frames) {
      await events.writeSSE({ event, data: JSON.stringify(data) });
      // Words arrive at about a model's pace.
      if (event === "text_delta") await events.sleep(10);
    }
  });
}
