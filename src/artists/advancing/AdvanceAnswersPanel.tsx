/*
 * Shows the answers suggested for an advance and the sources they were read from, and lets an
 * editor accept, replace or reject them. One polled query supplies answers, sources and an earlier
 * event's offer, and one set of actions sends every change. An answer that would overwrite
 * something goes through a confirmation first, and is kept out of the button that accepts several
 * at once. Files are checked here before they are sent, and a refusal is kept as local state next
 * to the loaded data.
 */
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Card } from "@/kit/layout/Card";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { advanceWalkthrough } from "@/kit/walkthrough/definitions/artists";
import type { AdvanceSource, SuggestedAnswer } from "../advancing";
import { fileRefusal, PAPERWORK_TYPES } from "../chosen-file";
import { FilesButton } from "../FilesButton";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import type { AdvancePanelProps } from "./AdvanceDrawer";
import { answersQuery, isBeingRead } from "./plan";
import { useAdvancePlanActions, type AdvancePlanActions } from "./useAdvancePlanActions";

/** What Orin suggests for the sheet, each with where it comes from. */
export function AdvanceAnswersPanel({ eventId, advance, canEdit }: AdvancePanelProps) {
  const { t, sectionLabel, fieldLabel } = useAdvancePlanLabels();
  const { participantKind } = advance;
  // The query counts as busy while at least one source is still being read, so that new answers
  // can turn up without a reload.
  const found = usePolledQuery(answersQuery(eventId, advance.id), {
    isBusy: ({ sources }) => sources.some(isBeingRead),
  });
  // The whole object is kept besides the parts taken from it, because each source's row gets
  // readAgain from it.
  const actions = useAdvancePlanActions(eventId, advance.id);
  const { acceptAnswers, rejectAnswers, addSourceFile, readLastTime } = actions;
  // Its dialog is rendered after the card; without that, replace would wait for an answer nobody
  // could give.
  const question = useConfirm();
  // Holds only a refusal made here, before sending. What goes wrong in an action itself isn't put
  // in it.
  const [problem, setProblem] = useState<string>();

  // People belong to the travel party as a whole, so they have no field to name. Any other answer
  // reads as its section and field with a dot between them, in the words for this kind of
  // participant.
  const whereOf = ({ people, sectionKey, sectionLabel: label, fieldKey }: SuggestedAnswer) =>
    people
      ? t("answers.travelParty")
      : [sectionLabel({ sectionKey, label }, participantKind), fieldLabel(sectionKey, fieldKey, participantKind)].join(
          " · ",
        );

  // Shows the present value next to the suggested one before anything is overwritten.
  async function replace(answer: SuggestedAnswer) {
    const { id, currentValue: now, value } = answer;
    const isSure = await question.confirm({
      title: t("answers.replaceTitle", { where: whereOf(answer) }),
      message: t("answers.replaceBody", { now, value }),
      confirmLabel: t("answers.replace"),
    });
    // The id goes in both lists: ids says what to accept, replaceIds that overwriting is meant. A
    // plain accept sends ids alone. Cancelling sends nothing.
    if (isSure) acceptAnswers.start({ ids: [id], replaceIds: [id] });
  }

  // Takes the first file only, in line with the button's multiple={false}. An empty choice changes
  // nothing, so an earlier problem stays in view.
  function addFile([file]: File[]) {
    if (!file) return;
    const refusal = fileRefusal(file);
    // Also runs for a file that is fine: refusal is then falsy, which clears the message about the
    // file before it.
    setProblem(refusal && t(`sources.${refusal === "file_too_big" ? "tooBig" : "wrongType"}`, { name: file.name }));
    if (!refusal) addSourceFile.start(file);
  }

  // The defaults stand in until the first load is done, when there is no data to take apart.
  const { answers: held = [], sources: read = [], lastTime: earlier } = found.data ?? {};
  // True only once data has arrived, so that loading and failing still reach LoadState. A problem
  // counts as content because its message is rendered inside LoadState and would otherwise be
  // hidden with it.
  const isEmpty = !!found.data && !held.length && !read.length && !earlier && !problem;
  return (
    <>
      <Card
        title={t("answers.title")}
        subtitle={found.data && !held.length ? t("answers.none") : t("answers.intro")}
        rightAction={
          canEdit && (
            <FilesButton
              size="sm"
              variant="tertiary"
              multiple={false}
              accept={String(PAPERWORK_TYPES)}
              isLoading={addSourceFile.isPending}
              onFiles={addFile}
            >
              {t("answers.addFile")}
            </FilesButton>
          )
        }
        data-walkthrough={advanceWalkthrough.anchors.answers}
        contentClassName="tw:flex tw:flex-col tw:gap-4"
      >
        {isEmpty ? null : (
          <LoadState of={found}>
            {({ answers, sources, lastTime }) => {
              // What can be accepted in one go without a choice to make. If two answers give the
              // hotel as A and as B, neither is in here, and each has to be accepted by itself;
              // two that both say A stay in. Suggested people never compete with another answer,
              // so only mustReplace can keep them out.
              const plain = answers
                .filter((answer) => !mustReplace(answer) && !answers.some((other) => isOtherAnswer(answer, other)))
                .map(({ id }) => id);
              return (
                <>
                  {lastTime && canEdit && (
                    <Callout iconName="sparkle">
                      <strong>{t("lastTime.title", { event: lastTime.eventName })}</strong>
                      {t("lastTime.body")}
                      <Button
                        size="xs"
                        variant="tertiary"
                        isLoading={readLastTime.isPending}
                        onClick={() => readLastTime.start()}
                      >
                        {t("lastTime.read")}
                      </Button>
                    </Callout>
                  )}
                  {sources.some((source) => source.kind === "last_time" && isBeingRead(source)) && (
                    <Callout iconName="sparkle">{t("lastTime.reading")}</Callout>
                  )}
                  {answers.map((answer) => (
                    <SuggestedAnswerRow
                      key={answer.id}
                      {...{ answer, canEdit }}
                      where={whereOf(answer)}
                      isBusy={
                        !!acceptAnswers.pendingInput?.ids.includes(answer.id) ||
                        !!rejectAnswers.pendingInput?.includes(answer.id)
                      }
                      onAccept={() => acceptAnswers.start({ ids: [answer.id] })}
                      onReplace={() => void replace(answer)}
                      onReject={() => rejectAnswers.start([answer.id])}
                    />
                  ))}
                  {canEdit && plain.length > 1 && (
                    <Button
                      size="sm"
                      variant="tertiary"
                      fitContent
                      isLoading={acceptAnswers.isPending}
                      onClick={() => acceptAnswers.start({ ids: plain })}
                    >
                      {t("answers.acceptAll", { count: plain.length })}
                    </Button>
                  )}
                  {problem && (
                    <p role="alert" className="tw:text-sm tw:text-danger">
                      {problem}
                    </p>
                  )}
                  {sources.length > 0 && (
                    <CollapsibleSection title={t("sources.title")} defaultOpen={sources.some(isBeingRead)}>
                      {sources.map((source) => (
                        <SourceReadStatus key={source.id} {...{ source, canEdit }} readAgain={actions.readAgain} />
                      ))}
                    </CollapsibleSection>
                  )}
                </>
              );
            }}
          </LoadState>
        )}
      </Card>
      {question.dialog}
    </>
  );
}

/** Whether one would take the other's place. People are added to each other. */
const isOtherAnswer = (one: SuggestedAnswer, other: SuggestedAnswer) =>
  !one.people && one.sectionKey === other.sectionKey && one.fieldKey === other.fieldKey && one.value !== other.value;

/**
 * Either flag is enough. The row uses this to choose its button and the panel to leave answers out
 * of the joint accept, so both have to go by the same rule.
 */
const mustReplace = ({ replacesYourAnswer, changedSince }: SuggestedAnswer) => replacesYourAnswer || changedSince;

/**
 * The row decides which of the handlers its main button calls, but sends nothing itself.
 */
interface SuggestedAnswerRowProps {
  answer: SuggestedAnswer;
  /**
   * Serves as the visible heading and as the accessible name of the article.
   */
  where: string;
  /**
   * False hides the buttons; the answer, its quote and its notice can still be read.
   */
  canEdit: boolean;
  /**
   * True while this answer's id is in a pending accept or reject, so accepting several marks each
   * of their rows and leaves the others usable.
   */
  isBusy: boolean;
  onAccept: () => void;
  /**
   * Called in place of onAccept when mustReplace holds; the panel then asks before it sends.
   */
  onReplace: () => void;
  onReject: () => void;
}

/**
 * The three handlers are gathered in "on", and just one of onAccept and onReplace is wired up at a
 * time.
 */
function SuggestedAnswerRow({ answer, where, canEdit, isBusy, ...on }: SuggestedAnswerRowProps) {
  const { t } = useAdvancePlanLabels();
  const { people, value, currentValue, currentIsOrin, quote, changedSince } = answer;
  // Undefined for an answer that has a value, in which case the names aren't used. The current
  // value is likewise left out for people, since they are added and don't take its place.
  const names = people?.map(({ name }) => name).join(comma());
  return (
    <NamedItem
      as="article"
      aria-label={where}
      className="tw:flex tw:flex-col tw:items-start tw:gap-1.5 tw:border-t tw:border-line tw:pt-3"
    >
      <h3 className="tw:text-sm tw:font-medium">{where}</h3>
      <p className="tw:whitespace-pre-line tw:wrap-anywhere">
        {people ? t("answers.people", { count: people.length, names }) : value}
      </p>
      {!people && currentValue && (
        <p className="tw:text-sm tw:whitespace-pre-line tw:text-ink-soft">
          {t(currentIsOrin ? "answers.nowOrin" : "answers.now", { value: currentValue })}
        </p>
      )}
      {quote && (
        <blockquote className="tw:border-l-2 tw:border-line-strong tw:pl-3 tw:text-sm tw:text-ink-soft">
          {t("answers.quote", { quote })}
        </blockquote>
      )}
      {changedSince && <Callout iconName="warning">{t("answers.changedSinceNotice")}</Callout>}
      {canEdit && (
        <div className="tw:mt-1 tw:flex tw:gap-2">
          <Button
            size="sm"
            variant={mustReplace(answer) ? "tertiary" : "primary"}
            isLoading={isBusy}
            onClick={mustReplace(answer) ? on.onReplace : on.onAccept}
          >
            {t(mustReplace(answer) ? "answers.replace" : "answers.accept")}
          </Button>
          <Button size="sm" variant="tertiary" disabled={isBusy} onClick={on.onReject}>
            {t("answers.reject")}
          </Button>
        </div>
      )}
    </NamedItem>
  );
}

/**
 * The type of readAgain is taken from the actions hook, so a change to its input shows up here
 * when types are checked.
 */
interface SourceReadStatusProps {
  source: AdvanceSource;
  canEdit: boolean;
  readAgain: AdvancePlanActions["readAgain"];
}

/**
 * One source with how far its reading has got. It can be read again once it is no longer being
 * read, whether it failed, found nothing or gave answers.
 */
function SourceReadStatus({ source, canEdit, readAgain }: SourceReadStatusProps) {
  const { t, sourceTitle } = useAdvancePlanLabels();
  // Named count because the translation picks its singular or plural by an option of that name.
  const { status, foundCount: count } = source;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:py-1.5">
      <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">{sourceTitle(source)}</span>
      {isBeingRead(source) && <Badge size="small" variant="pending" text={t("sources.status.reading")} />}
      {status === "failed" && <Badge size="small" text={t("sources.status.failed")} />}
      {status === "nothing_found" && t("sources.status.nothingFound")}
      {status === "read" && t("sources.status.read", { count })}
      {canEdit && !isBeingRead(source) && (
        <Button
          size="xs"
          variant="tertiary"
          isLoading={readAgain.pendingInput?.id === source.id}
          onClick={() => readAgain.start(source)}
        >
          {t("sources.readAgain")}
        </Button>
      )}
    </div>
  );
}
