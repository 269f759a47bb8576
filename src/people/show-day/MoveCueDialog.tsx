/*
 * Asks by how many minutes a cue should move and whether the later cues of its stage go along. The
 * quick buttons and the number field write the same form value, and isMove judges that value for
 * the field's error, the preview of the new time and the submit button alike. The notices below
 * get the cues that would move, so they change with the checkbox. The move itself is left to
 * onMove.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { useAsSeen } from "@/kernel/form/useAsSeen";
import { shiftClock } from "@/kernel/format/wall-clock";
import { Button } from "@/kit/actions/Button";
import { CheckboxField, NumberField } from "@/kit/form/fields";
import type { Cue } from "../cues";
import { DoorsStayNotice } from "./DoorsStayNotice";
import { SessionsStayNotice } from "./SessionsStayNotice";
import { useShowDayLabels } from "./useShowDayLabels";

const STEPS = [-30, -15, -5, 5, 10, 15, 30];
/**
 * In minutes, so twelve hours either way.
 */
const FARTHEST = 720;

/**
 * Accepts whole minutes other than 0 within the limit: -720 and 15 pass, while 0, 2.5, 721 and
 * null fail. As a type guard it also lets the preview use minutes without a null check.
 */
export const isMove = (minutes: number | null): minutes is number =>
  Number.isInteger(minutes) && minutes !== 0 && Math.abs(minutes!) <= FARTHEST;

interface MoveCueDialogProps {
  cue: Cue;
  /** What comes after it on its stage that day. */
  laterCues: Cue[];
  initialMinutes?: number;
  onMove: (move: { cue: Cue; minutes: number; reflow: boolean }) => Promise<unknown>;
  onClose: () => void;
}

/** Moves a cue, and if wanted the rest of its stage's day with it. */
export function MoveCueDialog({ cue: current, laterCues, initialMinutes = 5, onMove, onClose }: MoveCueDialogProps) {
  const { t, clock } = useShowDayLabels();
  const error = t("moveCue.minutesError");
  // Title, old time, preview and submitted move are all taken from this row rather than from
  // current, so they agree on one startsAt.
  const { row: cue, onFailure } = useAsSeen(current, ({ startsAt }) => startsAt);

  async function move({ minutes, reflow }: { minutes: number | null; reflow: boolean }) {
    try {
      // Submit is disabled until isMove holds, so minutes isn't null here. The checkbox starts
      // ticked but is hidden without later cues, hence the second condition: reflow is then sent
      // as false.
      await onMove({ cue, minutes: minutes!, reflow: reflow && laterCues.length > 0 });
    } catch (failure) {
      onFailure(failure);
      // Thrown on so that the form's submit fails too; swallowed here, the promise would resolve
      // as if the cue had moved.
      throw failure;
    }
  }
  return (
    <FormDialog<{ minutes: number | null; reflow: boolean }>
      size="sm"
      title={t("moveCue.title")}
      submitLabel={t("moveCue.confirm")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ minutes: initialMinutes, reflow: true }}
      isSubmitDisabled={({ minutes }) => !isMove(minutes)}
      onSubmit={move}
      onClose={onClose}
    >
      {({ values: { minutes, reflow }, set, touch }) => (
        <>
          <p>{t("moveCue.summary", { title: cue.title, time: clock(cue.startsAt) })}</p>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {STEPS.map((step) => (
              <Button key={step} size="sm" variant="tertiary" onClick={() => set("minutes", step)}>
                {t("moveCue.quick", { count: step, sign: step > 0 ? "+" : "" })}
              </Button>
            ))}
          </div>
          <NumberField
            name="minutes"
            label={t("moveCue.minutes")}
            hint={t("moveCue.minutesHint")}
            min={-FARTHEST}
            required={error}
            unreadable={error}
            check={(value) => !isMove(value) && error}
            onChange={() => touch("minutes")}
          />
          {isMove(minutes) && (
            <output className="tw:font-medium">
              {t("moveCue.newTime", { time: clock(shiftClock(cue.startsAt, { minutes })) })}
            </output>
          )}
          {laterCues.length > 0 && (
            <CheckboxField name="reflow" label={t("moveCue.reflow", { count: laterCues.length })} />
          )}
          <SessionsStayNotice moved={reflow ? [cue, ...laterCues] : [cue]} />
          <DoorsStayNotice moved={reflow ? [cue, ...laterCues] : [cue]} />
        </>
      )}
    </FormDialog>
  );
}
