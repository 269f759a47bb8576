// Questions that the audience asks during a session, and polls among them.
import { Refusal } from "../../answers.ts";
import { amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";

export const boardFields = {
  title: "",
  session_id: noNumber,
  /** Questions wait until somebody shows them. */
  is_moderated: true,
};
export const qaBoards = workspaceTable(
  {
    ...boardFields,
    /** "draft", "open" or "closed". */
    status: "draft",
    /** The audience's address ends in it. */
    key: "",
  },
  () => [
    {
      id: "1",
      eventId: "101",
      title: "Songwriting in an hour",
      session_id: 1,
      status: "open",
      key: "songwriting",
    },
  ],
);
export type BoardRow = ReturnType<ReturnType<typeof qaBoards>["all"]>[number];

const questionFields = {
  board_id: 0,
  text: "",
  asked_by: noText,
  /** "waiting", "shown", "answered" or "hidden". */
  status: "waiting",
  /** Who would like to hear the answer too. */
  voters: [] as string[],
};
export const qaQuestions = workspaceTable(questionFields, () => {
  const asked = { eventId: "101", board_id: 1, status: "shown" };
  return [
    { ...asked, id: "1", text: "Do you start with the words or the tune?", asked_by: "Wren", voters: ["a", "b", "c"] },
    { ...asked, id: "2", text: "How do you know that a song is finished?", voters: ["a", "b", "c", "d", "e"] },
    { ...asked, id: "3", text: "Will you play the one about the ferry?", asked_by: "Idris", status: "waiting" },
  ];
});
type QuestionRow = ReturnType<ReturnType<typeof qaQuestions>["all"]>[number];

interface Option {
  id: number;
  text: string;
}
export const pollFields = { question: "", options: [] as Option[] };
export const qaPolls = workspaceTable(
  {
    ...pollFields,
    board_id: 0,
    /** "draft", "open" or "closed". */
    status: "draft",
    /** By voter: the option that they chose. */
    votes: {} as Record<string, number>,
  },
  () => [
    {
      id: "1",
      eventId: "101",
      board_id: 1,
      question: "Which verse do we write first?",
      options: [
        { id: 1, text: "The one with the storm" },
        { id: 2, text: "The one with the letter" },
      ],
    },
  ],
);
export type PollRow = ReturnType<ReturnType<typeof qaPolls>["all"]>[number];

export const ofBoard = <Row extends WorkspaceRow & { board_id: number }>(rows: Row[], { id }: BoardRow): Row[] =>
  rows.filter(({ board_id }) => board_id === Number(id));

const needOpen = ({ status }: { status: string }) => {
  if (status !== "open") throw new Refusal(409, "This isn't open now", { code: "not_open" });
};

export function ask(world: World, board: BoardRow, text: string, asked_by: string | null): void {
  needOpen(board);
  if (!text.trim()) throw new Refusal(422, "Type a question");
  const status = board.is_moderated ? "waiting" : "shown";
  const values = { ...questionFields, board_id: Number(board.id), text: text.trim().slice(0, 500), asked_by, status };
  enter(world, "qa_question", qaQuestions, { ...values, voters: [], eventId: board.eventId });
}

/** Each person has one vote for a question; a second press takes it back. */
export function voteFor(world: World, board: BoardRow, question: QuestionRow, voter: string): void {
  needOpen(board);
  const { voters } = question;
  amend(world, "qa_question", question, {
    voters: voters.includes(voter) ? voters.filter((each) => each !== voter) : [...voters, voter],
  });
}

/** Whoever votes again changes their vote. */
export function votePoll(world: World, poll: PollRow, voter: string, option: number): void {
  needOpen(poll);
  if (!poll.options.some(({ id }) => id === option)) throw new Refusal(422, "Choose one of the answers");
  amend(world, "qa_poll", poll, { votes: { ...poll.votes, [voter]: option } });
}
