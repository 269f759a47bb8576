/*
 * Collects feedback in one table by two ways: a scripted talk with the assistant, and a plain form
 * route. The script asks how much the matter weighs, waits for the answer and stores both
 * together, while the route stores what was sent. In both the user comes from the session or the
 * scene, not from the words or the body.
 */
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import { clientTool, say, serverTool, type Script } from "./assistant-scripts.ts";

interface FeedbackRow {
  id: string;
  userId: string;
  message: string;
  page: string | null;
  source: string;
}

export const feedbackOf = table<FeedbackRow>();

/** The assistant as the feedback agent: one question, then it passes the user's words on. */
export const feedbackScript: Script = function* ({ turn, user, world }) {
  yield* say("Thank you for telling me. ");
  // The script rests here until the client answers, and goes on with the answer's `summary`.
  const { summary } = yield* clientTool("ask_user_question", {
    header: "Weight",
    question: "How much does this matter for your work?",
    options: [{ label: "It stops me" }, { label: "It slows me down" }, { label: "Just an idea" }],
  });
  // The prompt "Export is slow" with the summary "It slows me down" is kept as "Export is slow (It
  // slows me down)".
  const message = `${turn.prompt} (${summary})`;
  yield* serverTool("record_feedback", { message }, () => ({
    id: feedbackOf(world).create({ userId: user.id, message, page: null, source: "feedback_agent" }).id,
  }));
  yield* say("I have passed that on to the team.");
};

export function addFeedbackRoutes({ app, world }: Api): void {
  app.post("/api/feedback", async (c) => {
    const userId = userOf(c, world).id;
    const { message = "", page = null, source = "" } = await readAttributes<Partial<FeedbackRow>>(c);
    // A missing message defaults to an empty one, so it is refused here just like one of spaces.
    // The text is stored untrimmed.
    if (!message.trim()) throw new Refusal(422, "Validation failed", { fields: { message: "Required" } });
    return c.json({ data: { id: feedbackOf(world).create({ userId, message, page, source }).id } }, 201);
  });
}
