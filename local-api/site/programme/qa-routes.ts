/*
 * Lets the team run live questions: it keeps the boards, moves questions along, and makes, rewords
 * and runs polls. Questions and polls belong to a board by its number, and each write first finds
 * the board within its event, then acts once for the request key and answers with the whole board.
 * The key made with a board is part of its public address, where the holders' page looks it up.
 * That page also counts its polls through showPoll.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { newToken } from "../../auth/one-time.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { eventFor, userFor } from "../../rights.ts";
import { amend, announceWrite, enter, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { boardFields, ofBoard, pollFields, qaBoards, qaPolls, qaQuestions, type BoardRow, type PollRow } from "./qa.ts";

export const QUESTIONS_PATH = "/_outside/questions";

/**
 * The votes are kept as chosen option ids and counted here each time: values 1, 2 and 1 give
 * option 1 two votes and option 2 one. The ids have to stay numbers, because they are compared
 * strictly.
 */
export const showPoll = ({ id, question, options, status, votes, version }: PollRow) => ({
  id: Number(id),
  question,
  status,
  version,
  options: options.map((option) => ({
    ...option,
    votes: Object.values(votes).filter((chosen) => chosen === option.id).length,
  })),
});

function showBoard(world: World, board: BoardRow, origin: string) {
  const { id, title, session_id, status, is_moderated, version, key } = board;
  return {
    id: Number(id),
    title,
    session_id,
    status,
    is_moderated,
    version,
    url: `${origin}${QUESTIONS_PATH}/${key}`,
    questions: ofBoard(qaQuestions(world).all(), board).map((question) => ({
      id: Number(question.id),
      text: question.text,
      asked_by: question.asked_by,
      status: question.status,
      votes: question.voters.length,
    })),
    polls: ofBoard(qaPolls(world).all(), board).map(showPoll),
  };
}

/** Where each move leads, and from where it can be made. */
const BOARD_MOVES: Record<string, [to: string, from: string[]]> = {
  open: ["open", ["draft", "closed"]],
  close: ["closed", ["open"]],
};
/**
 * Questions have no list of earlier states, unlike boards and polls, so a hidden or answered one
 * can be shown again.
 */
const QUESTION_MOVES: Record<string, string> = { show: "shown", hide: "hidden", answer: "answered" };
const POLL_MOVES: Record<string, [to: string, from: string[]]> = {
  start: ["open", ["draft", "closed"]],
  end: ["closed", ["open"]],
};

function stepOf(moves: typeof BOARD_MOVES, move: string, status: string): { status: string } {
  // An unknown move has no target and is refused like one made from the wrong state. Opening a
  // draft gives "open"; opening it again is refused, since "open" isn't among the states it starts
  // from.
  const [to, from] = moves[move] ?? [];
  if (!to || !from?.includes(status)) throw new Refusal(409, "This has moved on already", { code: "not_possible" });
  return { status: to };
}

export function addQaRoutes(api: Api): void {
  const { app, world } = api;
  const path = "event/:eventId/networking/qa-boards";

  const boards = addResource(api, {
    path,
    table: qaBoards,
    may: { read: "event.workspace", write: "event.edit" },
    version: "version",
    fields: boardFields,
    show: (board, { origin }) => showBoard(world, board, origin),
    check: ({ title }) => ({ title: !title.trim() && "Required" }),
    onCreate: () => ({ status: "draft", key: newToken() }),
    // Questions and polls only refer to the board by number, so they are removed along with it and
    // don't stay behind without one.
    onRemove(board) {
      for (const { id } of ofBoard(qaQuestions(world).all(), board)) qaQuestions(world).remove(id);
      for (const { id } of ofBoard(qaPolls(world).all(), board)) qaPolls(world).remove(id);
    },
    onWritten: (rows, asked) => announceWrite("qa_board", rows, asked),
  });
  boards.addAction("move", ({ status }, { sent }) => stepOf(BOARD_MOVES, String(sent.move), status));

  /** A write about something on a board, carried out once for each request key. */
  const write = (act: (board: BoardRow, c: Context, sent: Record<string, unknown>) => void) => async (c: Context) => {
    const event = eventFor(c, "event.edit");
    const board = qaBoards(world).find(c.req.param("boardId"));
    if (board?.eventId !== event.id) throw new Refusal(404, "This Q&A isn't there any more", { code: "not_found" });
    const sent = await readAttributes(c);
    // The acts return nothing, so an empty object serves as the result for the key. The board is
    // shown outside this call, so a repeated request also gets its current state.
    oncePerRequestKey(c, world, () => act(board, c, sent) ?? {}, sent);
    return c.json({ data: showBoard(world, board, new URL(c.req.url).origin) });
  };
  function named<Row extends WorkspaceRow & { board_id: number }>(rows: Row[], board: BoardRow, c: Context): Row {
    // Searching only this board's rows means that an id from another board gets a 404, even within
    // the same event.
    const row = ofBoard(rows, board).find(({ id }) => id === c.req.param("id"));
    if (!row) throw new Refusal(404, "This isn't there any more", { code: "not_found" });
    return row;
  }
  function pollValues({ question, options }: Record<string, unknown>): typeof pollFields {
    // Texts are trimmed before empty ones are dropped: " Yes ", "" and "No" leave two answers,
    // with ids 1 and 2. Anything but a list counts as no answers and is refused.
    const texts = (Array.isArray(options) ? options : []).map((text) => String(text).trim()).filter(Boolean);
    if (!String(question ?? "").trim() || texts.length < 2)
      throw new Refusal(422, "A poll needs a question and two answers", { code: "poll_incomplete" });
    return { question: String(question).trim(), options: texts.map((text, at) => ({ id: at + 1, text })) };
  }

  app.post(
    `/api/${path}/:boardId/questions/:id/move`,
    write((board, c, { move }) => {
      const status = QUESTION_MOVES[String(move)];
      if (!status) throw new Refusal(422, "Choose what to do");
      amend(world, "qa_question", named(qaQuestions(world).all(), board, c), { status }, userFor(c, "signedIn"));
    }),
  );
  app.post(
    `/api/${path}/:boardId/polls`,
    write((board, c, sent) => {
      const fresh = { ...pollValues(sent), board_id: Number(board.id), status: "draft", votes: {} };
      enter(world, "qa_poll", qaPolls, { ...fresh, eventId: board.eventId }, userFor(c, "signedIn"));
    }),
  );
  app.patch(
    `/api/${path}/:boardId/polls/:id`,
    write((board, c, sent) => {
      const poll = named(qaPolls(world).all(), board, c);
      if (sent.expected_version !== poll.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: showPoll(poll) });
      // Option ids come from the position in the list, so rewording a poll numbers its answers
      // afresh. A vote already kept for 2 could then count for a different answer.
      if (Object.keys(poll.votes).length)
        throw new Refusal(409, "People have voted already", { code: "poll_has_votes" });
      amend<PollRow>(world, "qa_poll", poll, pollValues(sent), userFor(c, "signedIn"));
    }),
  );
  app.post(
    `/api/${path}/:boardId/polls/:id/move`,
    write((board, c, { move }) => {
      const poll = named(qaPolls(world).all(), board, c);
      // Only the status changes, so a poll that is started again after it ended goes on with the
      // votes it had.
      amend<PollRow>(world, "qa_poll", poll, stepOf(POLL_MOVES, String(move), poll.status), userFor(c, "signedIn"));
    }),
  );
}
