/*
 * Lists a board's questions in groups by status, with the most votes first, and offers a manager
 * the moves that suit each status. One table drives both the order of the groups and their
 * buttons; a second one turns a move into its label. A pressed button starts the moderating action
 * with the board, the question and the move.
 */
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { labelled } from "@/kit/values/labelled";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { QaBoard, QaQuestion } from "./networking";
import { useQaBoardActions } from "./useNetworkingActions";

/** What can be done with a question, by how it stands. */
const MOVES = {
  waiting: ["show", "hide"],
  shown: ["answer", "hide"],
  answered: ["show"],
  hidden: ["show"],
} as const;
/**
 * Derived from the table's keys, so a status added there becomes a group as well; it then needs a
 * text for its heading.
 */
type Status = keyof typeof MOVES;

/**
 * Label keys by move: "show" reads as approving. A new move in the table above needs an entry
 * here, or its button has no label key.
 */
const WORDS = { show: "approve", hide: "hide", answer: "markAnswered" } as const;

/**
 * Sorts descending: votes of 2, 5 and 3 come out as 5, 3, 2. Questions with equal votes keep the
 * order they came in, since sorting is stable.
 */
export const byVotes = (one: QaQuestion, other: QaQuestion): number => other.votes - one.votes;

interface QaQuestionsProps {
  eventId: string;
  canManage: boolean;
  board: QaBoard;
}

/** The audience's questions, for the moderator. */
export function QaQuestions({ eventId, canManage, board }: QaQuestionsProps) {
  const { t, countLabel } = useNetworkingLabels();
  // The pending input is compared by question and by move, so of a question's two buttons just the
  // pressed one shows as loading.
  const { moderate } = useQaBoardActions(eventId);
  const { questions } = board;
  return (
    <Part title={t("questions.title")}>
      {questions.length === 0 && <p className="tw:text-ink-soft">{t("questions.emptyBody")}</p>}
      {(Object.keys(MOVES) as Status[]).map((status) => {
        // A question whose status is not a key of the table would fall into no group and not be
        // listed. Filtering and sorting both make new arrays, so the board's own list keeps its
        // order.
        const group = questions.filter((question) => question.status === status).toSorted(byVotes);
        if (!group.length) return null;
        return (
          <div key={status} className="tw:mt-3">
            <h4 className="tw:text-sm tw:font-normal tw:text-ink-soft">{t(`questions.groups.${status}`)}</h4>
            <RecordList>
              {group.map(({ id, text, askedBy, votes }) => (
                <RecordRow
                  key={id}
                  title={text}
                  notes={[askedBy, t("questions.votes", { count: votes, formatted: countLabel(votes) })]}
                >
                  {canManage &&
                    MOVES[status].map((move) => (
                      <Button
                        key={move}
                        size="sm"
                        variant="tertiary"
                        data-confirms
                        aria-label={labelled(t(`questions.${WORDS[move]}`), text)}
                        isLoading={moderate.pendingInput?.questionId === id && moderate.pendingInput.move === move}
                        onClick={() => moderate.start({ boardId: board.id, questionId: id, move })}
                      >
                        {t(`questions.${WORDS[move]}`)}
                      </Button>
                    ))}
                </RecordRow>
              ))}
            </RecordList>
          </div>
        );
      })}
    </Part>
  );
}
