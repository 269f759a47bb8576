/*
 * Checks the edges of the voice code without a network or a microphone. One part feeds odd answers
 * and messages to the functions of live-voice, with the API client and the sender replaced by
 * spies. The other drives a Narrator through narrate and delegate and compares what it told the
 * voice model and what it asked of the agent.
 */
import { expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import * as transport from "@/kernel/api/send";
import { parseVoiceServerEvent, postVoiceTranscript, startLiveVoiceSession } from "./live-voice";
import { Narrator } from "../narrator";

// An id of 0, a fractional id, an empty sdp and a page of HTML are all refused; only an explicit
// refusal keeps its own reason.
test.each([
  [{ ok: true, session_id: 0, sdp: "a" }, "unavailable"],
  [{ ok: true, session_id: 1.5, sdp: "a" }, "unavailable"],
  [{ ok: true, session_id: 1, sdp: "" }, "unavailable"],
  [{ ok: false, reason: "no_minutes" }, "no_minutes"],
  ["<html>", "unavailable"],
])("the answer %j starts no call", async (data, reason) => {
  vi.spyOn(apiClient, "post").mockResolvedValue({ data, status: 200, headers: new Headers() });
  const request = { sdp: "offer", page: "/", language: "en-GB" };
  expect(await startLiveVoiceSession(undefined, request, new AbortController().signal)).toMatchObject({
    ok: false,
    reason,
  });
});

test("a broken message of the service is passed over", () => {
  // The first message fails as JSON. The second is already an object and lacks the error details.
  expect(parseVoiceServerEvent("{")).toEqual({ kind: "other", type: "unparseable" });
  expect(parseVoiceServerEvent({ type: "error" })).toEqual({ kind: "commandRejected", clientEventId: "" });
});

/**
 * Builds a narrator whose agent is busy throughout and never takes words as an answer. What it
 * tells the voice is collected without the fixed opening, so tests compare the bare text.
 */
function narration() {
  const agent = {
    askAgent: vi.fn<(text: string) => void>(),
    isAgentBusy: () => true,
    answerQuestion: () => false,
    approveAction: vi.fn<() => boolean>(() => true),
  };
  const told: string[] = [];
  const narrator = new Narrator(
    () => agent,
    (text) => told.push(text.replace("Say this to the operator: ", "")),
  );
  return { agent, told, narrator };
}

test("an answer is spoken in whole sentences, and what was said meanwhile is asked afterwards", () => {
  const { agent, told, narrator } = narration();
  // The full stop after "1" ends a chunk but not a sentence: the next chunk begins with "5", so
  // nothing is spoken until "more." is followed by a space. "Well done" has no full stop and waits
  // for the end of the run.
  for (const text of ["You sold 1.", "5 times more. Well", " done"]) narrator.narrate({ kind: "delta", text });
  narrator.delegate("a", "And Friday?");
  narrator.delegate("b", "And Sunday?");
  expect(told).toEqual(["You sold 1.5 times more."]);
  narrator.narrate({ kind: "done", tabId: "t" });
  expect(told.at(-1)).toBe("Well done");
  // Both requests came while the agent was busy, so they are joined into one run after "done".
  expect(agent.askAgent.mock.calls).toEqual([["And Friday? And Sunday?"]]);
});

test("only the exact phrase approves, and other words hear how to refuse", () => {
  const { agent, told, narrator } = narration();
  narrator.narrate({ kind: "approval", toolId: "1", tabId: "t", action: "Send it", phrase: "send the email" });
  // The second sentence contains the phrase but means the opposite, so a mere search for the
  // phrase would approve it.
  for (const words of ["Yes, go ahead", "Do not send the email"]) narrator.delegate("a", words);
  expect(agent.approveAction).not.toHaveBeenCalled();
  const [request] = told;
  const refusal = "If you don't want this, refuse it on screen.";
  // Each wrong reply is answered with the way to refuse, then with the request again.
  expect(told).toEqual([request, refusal, request, refusal, request]);
  // Capitals and the closing full stop don't count against the phrase.
  narrator.delegate("b", "Send the email.");
  expect(agent.approveAction).toHaveBeenCalledWith("1");
});

test("a notice follows what has streamed, and a card that was dealt with on screen is not asked again", () => {
  const { told, narrator } = narration();
  narrator.narrate({ kind: "delta", text: "See **[the gala](/event/1)**" });
  narrator.narrate({ kind: "notice", text: "Figures are late" });
  narrator.narrate({ kind: "approval", toolId: "1", tabId: "t", action: "Send it", phrase: "send the email" });
  narrator.narrate({ kind: "settled", toolId: "1" });
  narrator.delegate("a", "Thank you");
  // The link and the bold marks are gone from the spoken text, and the notice brought it out
  // although its sentence was unfinished. "Thank you" adds no entry, since the card was settled.
  expect(told).toEqual(["See the gala", "Figures are late", expect.stringContaining("Send it")]);
});

// With 10 letters a turn takes about 36 bytes of JSON, so 500 make some 18 KB, under the limit of
// 60,000 bytes. With 200 letters they make about 113 KB, too much for keep-alive.
test.each([
  [10, true],
  [200, false],
])("the last 500 turns of %i letters are sent, kept alive: %s", async (letters, keepalive) => {
  const send = vi.spyOn(transport, "sendToApi").mockResolvedValue(new Response());
  const turns = Array.from({ length: 600 }, () => ({ role: "user" as const, text: "a".repeat(letters) }));
  await postVoiceTranscript(7, turns);
  const body = JSON.stringify({ session_id: 7, turns: turns.slice(100) });
  expect(send.mock.lastCall?.[1]).toMatchObject({ body, keepalive });
});
