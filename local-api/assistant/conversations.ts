// Conversations, kept as the model's messages: text, calls of tools and their results.
import { randomUUID } from "node:crypto";
import type { PlainRecord } from "../../src/assistant/protocol/run-records.ts";
import type { PauseAnswer } from "../../src/assistant/protocol/turn-protocol.ts";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import type { UserRow, World } from "../world.ts";
import type { Frame } from "./assistant-scripts.ts";

/**
 * `content` is a tuple of one, so a message holds a single block. `remember` relies on this when
 * it looks at `content[0]`.
 */
export interface ConversationRow {
  id: string;
  userId: string;
  messages: { role: "user" | "assistant"; content: [PlainRecord] }[];
}

const conversations = table<ConversationRow>();

/** The user's conversation of that id, else a new one. */
export function conversationFor(world: World, user: UserRow, id: string | undefined): ConversationRow {
  // Another user's conversation is treated like an unknown id: the caller gets a new one under a
  // fresh id, not under the id that was asked for.
  const known = conversations(world).find(id);
  return known?.userId === user.id
    ? known
    : conversations(world).add({ id: randomUUID(), userId: user.id, messages: [] });
}

/**
 * Turns one step of a turn into messages. Uses of tools and text become the assistant's; results
 * become the user's. Steps of other kinds leave no trace.
 */
export function remember({ messages }: ConversationRow, step: Frame | PauseAnswer): void {
  // An error is stored as its bare text, and anything else as the JSON of the whole result.
  // `tool_use_id` ties it to the earlier message that holds the call.
  function addResult(tool_use_id: string, result: { success: boolean; error?: string; data?: PlainRecord }) {
    const content = result.error ?? JSON.stringify(result);
    messages.push({
      role: "user",
      content: [{ type: "tool_result", tool_use_id, is_error: !result.success, content }],
    });
  }
  const last = messages.at(-1);
  // A pause's answer has no `event`. One with `ok` is the result of a tool that ran in the client,
  // and its summary is put among the data; one without it adds nothing.
  if (!("event" in step)) {
    if ("ok" in step)
      addResult(step.tool_id, { success: step.ok, error: step.error, data: { ...step.data, summary: step.summary } });
  } else if (step.event === "tool_result") addResult(step.data.tool_id, step.data.result);
  else if (step.event === "tool_use" || step.event === "client_tool") {
    const { tool_id: id, tool_name: name, input } = step.data;
    messages.push({ role: "assistant", content: [{ type: "tool_use", id, name, input }] });
  } else if (step.event === "text_delta") {
    // Text arrives in pieces, which are joined: "Hel" and "lo" end as one message, "Hello". After
    // a tool's call or result the last block isn't the assistant's text, so the next piece starts
    // a new message.
    if (last?.role === "assistant" && last.content[0].type === "text") last.content[0].text += step.data.text;
    else messages.push({ role: "assistant", content: [{ type: "text", text: step.data.text }] });
  }
}

export function addConversationRoutes({ app, world }: Api): void {
  app.get("/api/me/agent/conversation_messages", (c) => {
    const user = userOf(c, world);
    const conversation = conversations(world).find(c.req.query("conversation_id"));
    // An unknown id and another user's conversation get the same answer, so it doesn't reveal
    // which ids exist.
    if (conversation?.userId !== user.id) throw new Refusal(404, "There is no such conversation");
    return c.json({ data: { messages: conversation.messages } });
  });
}
