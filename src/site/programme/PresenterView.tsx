/*
 * Fills the screen with one board for the audience to read. From the board it gets, it picks the
 * open polls and the first of the shown questions in the order of byVotes, and puts the code to
 * join beside them. It keeps no state: marking a question as answered is sent off through
 * moderate, and the next one appears when the parent passes a board in which the old one is no
 * longer shown. A text for an empty screen comes only when there is neither a question nor an open
 * poll.
 */
import { Button } from "@/kit/actions/Button";
import { ModalLayer } from "@/kit/dialogs/ModalLayer";
import { QrCode } from "@/kit/display/QrCode";
import { toSafeAddress } from "@/kit/values/web-address";
import { labelled } from "@/kit/values/labelled";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { QaBoard } from "./networking";
import { PollResults } from "./QaPolls";
import { byVotes } from "./QaQuestions";
import { useQaBoardActions } from "./useNetworkingActions";

interface PresenterViewProps {
  eventId: string;
  canManage: boolean;
  /**
   * Has to be passed again after each reading, as the view takes no copy and reads nothing itself.
   */
  board: QaBoard;
  onClose: () => void;
}

/** For the screen in the room: the question that most would like answered, running polls, and the code to join. */
export function PresenterView({ eventId, canManage, board, onClose }: PresenterViewProps) {
  // Votes go into the text twice: count lets the translation choose singular or plural, and
  // formatted is the number as people read it. The name of who asked is dropped when there is
  // none, so the line does not begin with a dot.
  const { t, countLabel } = useNetworkingLabels();
  // Only the button for managers uses this. It shows as loading while a move is under way, and the
  // question stays on the screen until then.
  const { moderate } = useQaBoardActions(eventId);
  // With no shown questions, question is undefined and others is empty. The others only decide the
  // words on the button: with three shown, two are left and it offers the next question; with a
  // single one, it just marks that as answered.
  const [question, ...others] = board.questions.filter(({ status }) => status === "shown").toSorted(byVotes);
  // All open polls are shown, above the question, and drafts or closed ones are left out.
  const polls = board.polls.filter(({ status }) => status === "open");
  return (
    <ModalLayer isOpen aria-label={labelled(t("presenter.open"), board.title)} onClose={onClose} className="tw:right-0">
      <div className="tw:absolute tw:inset-0 tw:flex tw:flex-col tw:gap-6 tw:overflow-auto tw:bg-surface tw:p-5 tw:md:p-10">
        <header className="tw:flex tw:items-start tw:justify-between tw:gap-4">
          <h2 className="tw:min-w-0 tw:text-xl tw:font-semibold tw:wrap-anywhere tw:md:text-2xl">{board.title}</h2>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.close")}
          </Button>
        </header>
        <div className="tw:flex tw:grow tw:flex-col tw:gap-8 tw:md:flex-row tw:md:items-center">
          <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:items-start tw:gap-6">
            {polls.map((poll) => (
              <section key={poll.id} className="tw:w-full tw:text-lg">
                <h3 className="tw:mb-4 tw:text-2xl tw:font-semibold tw:wrap-anywhere tw:md:text-4xl">
                  {poll.question}
                </h3>
                <PollResults poll={poll} />
              </section>
            ))}
            {question ? (
              <section aria-live="polite">
                <p className="tw:text-3xl tw:leading-tight tw:font-semibold tw:wrap-anywhere tw:md:text-5xl">
                  {question.text}
                </p>
                <p className="tw:mt-4 tw:text-lg tw:text-ink-soft">
                  {[
                    question.askedBy,
                    t("questions.votes", { count: question.votes, formatted: countLabel(question.votes) }),
                  ]
                    .filter(Boolean)
                    .join(" · ")}
                </p>
              </section>
            ) : (
              !polls.length && <p className="tw:text-2xl tw:text-ink-soft">{t("presenter.none")}</p>
            )}
            {canManage && question && (
              <Button
                isLoading={moderate.isPending}
                onClick={() => moderate.start({ boardId: board.id, questionId: question.id, move: "answer" })}
              >
                {others.length ? t("presenter.next") : t("questions.markAnswered")}
              </Button>
            )}
          </div>
          <figure className="tw:flex tw:shrink-0 tw:flex-col tw:items-center tw:gap-3 tw:text-lg">
            <QrCode
              value={toSafeAddress(board.url) ?? ""}
              size={220}
              ariaLabel={t("qa.link.qr", { title: board.title })}
            />
            <figcaption>{t("presenter.join")}</figcaption>
          </figure>
        </div>
      </div>
    </ModalLayer>
  );
}
