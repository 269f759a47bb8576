/*
 * Provides the card, form and saving that the reward settings share. A section turns its draft
 * into attributes with `toAttributes`, compares them with the latest stored ones and sends the
 * difference, either to the event or to the rewards settings. Before that it refreshes the stored
 * values and puts the user's edits on top, so a change saved elsewhere in the meantime isn't
 * overwritten. Each section's save bar reports unsaved edits through a context to the surrounding
 * page, which asks once before the user leaves.
 */
import {
  createContext,
  use,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
} from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { refresh } from "@/kernel/cache/refresh";
import { EventService } from "@/kernel/events/event-service";
import { changesOf, soundOr, withEdits } from "@/kernel/form/form-values";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { useSavingMark } from "@/kit/form/edited-fields";
import { useForm, type FormHandle } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { rewardsPath, type PrizeScope } from "../prize-scope";
import { refusalText } from "../prize-service";

/**
 * The default does nothing, so a section outside `RewardsSections` still works but has no question
 * on leaving.
 */
const SetUnsaved = createContext<Dispatch<SetStateAction<string[]>>>(() => {});

/** A page's sections, with one question on leaving for all of them. */
export function RewardsSections({ children }: { children: ReactNode }) {
  // Holds the id of each section with unsaved edits; leaving is free when the list is empty.
  const [unsaved, setUnsaved] = useState<string[]>([]);
  return (
    <div className="tw:flex tw:max-w-[840px] tw:flex-col tw:gap-4">
      <SetUnsaved value={setUnsaved}>{children}</SetUnsaved>
      <RouteLeavingGuard routerWillLeave={() => unsaved.length === 0} />
    </div>
  );
}

interface RewardsSectionProps<Values> {
  scope: PrizeScope;
  title: string;
  hint?: string;
  anchor: string;
  /**
   * The stored values in the form's shape, which also serve as the base that edits are compared
   * with.
   */
  saved: Values;
  toAttributes: (draft: Values) => Record<string, unknown>;
  /** Where the draft fills gaps in what is stored, which counts only as a whole: a change saves all attributes. */
  savesAll?: boolean;
  /** Its attributes are the event's own, and are saved with the event. */
  isOfEvent?: boolean;
  /**
   * Disables the fields and removes the save bar.
   */
  isLocked?: boolean;
  /** The rules over several fields, and for fields that may be folded away. */
  validate?: (draft: Values) => object;
  confirm?: (draft: Values) => ConfirmRequest | undefined;
  children: ReactNode | ((form: FormHandle<Values>) => ReactNode);
}

/** One reward setting, which keeps its own draft and is saved alone. */
export function RewardsSection<Values extends object>(props: RewardsSectionProps<Values>) {
  const { scope, title, hint, anchor, saved, toAttributes, savesAll, isOfEvent, isLocked } = props;
  const { validate, confirm, children } = props;
  const { t } = useTranslation("prizes");
  // The key follows the scope's type, so an event with id 7 gives `{ eventId: 7 }`.
  const refreshes = { [`${scope.type}Id`]: scope.id };
  // `write` outlives the render that started it, and its closure would keep the old `saved`. The
  // ref lets it read the values of the newest render.
  const latest = useRef(saved);
  useLayoutEffect(() => void (latest.current = saved), [saved]);
  const save = useWrite({
    async write({ values, saved: before }: Record<"values" | "saved", Values>, attempt) {
      // Some settings are stored as wholes, so the user's edits go onto what they are by now, once that is drawn.
      await refresh(refreshes);
      // Gives React a turn to render the refreshed values and run the layout effect above. Without
      // this pause `latest.current` could still hold the values from before the refresh.
      await new Promise((drawn) => setTimeout(drawn));
      const now = latest.current;
      // If the tone of an email voice was changed elsewhere while the user edited the greeting,
      // the voice that is sent carries both changes. `validate` goes along because merged values
      // can break a rule that each version kept by itself.
      const edited = toAttributes(soundOr(now, withEdits(now, before, values), validate));
      // Both sides pass through `toAttributes`, so the comparison is made in stored form: a
      // message that differs just in outer spaces is no change.
      const changes = changesOf(toAttributes(now), edited);
      // Nothing is left to send when the edits match what is stored by now.
      if (!Object.keys(changes).length) return;
      const attributes = savesAll ? edited : changes;
      if (isOfEvent) await EventService.updateEvent(scope.id, { attributes });
      else await apiClient.patch(rewardsPath(scope, "settings"), attributes, attempt);
    },
    refreshes,
    success: t("toast.settingsSaved"),
    failure: (failure) => refusalText(failure, t("toast.settingsSaveFailed")),
    confirm: ({ values }) => confirm?.(values),
  });
  // `draftPlace` includes the anchor, so sections of the same scope need different anchors to keep
  // their drafts apart. The fieldset is disabled during a save too, which stops edits that the
  // running save wouldn't include.
  return (
    <Card title={title} subtitle={hint} data-walkthrough={anchor}>
      <Form
        aria-label={title}
        draftPlace={`${rewardsPath(scope, "settings")}/${anchor}`}
        initialValues={saved}
        validate={validate}
        onSubmit={(values, submission) => save({ values, saved: submission.saved })}
      >
        {(form) => (
          <>
            <fieldset disabled={isLocked || form.isSubmitting} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
              {typeof children === "function" ? children(form) : children}
            </fieldset>
            {!isLocked && <RewardsSaveBar />}
          </>
        )}
      </Form>
      {save.dialog}
    </Card>
  );
}

/**
 * Reads the form around it, so it must be rendered inside `Form`.
 */
function RewardsSaveBar() {
  const { t } = useTranslation("prizes");
  const { isDirty, isSubmitting, reset } = useForm();
  const setUnsaved = use(SetUnsaved);
  useSavingMark(isSubmitting);
  const id = useId();
  // The cleanup removes the id when the form becomes clean and also when the section unmounts;
  // otherwise a section that is gone would keep blocking the way out.
  useEffect(() => {
    if (!isDirty) return undefined;
    // Updating from the previous list matters because several sections share it, and writing a
    // captured list could drop another section's id.
    setUnsaved((all) => [...all, id]);
    return () => setUnsaved((all) => all.filter((each) => each !== id));
  }, [isDirty, setUnsaved, id]);
  return (
    <>
      <FormFailure />
      <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
        {isDirty && (
          <Button variant="tertiary" disabled={isSubmitting} onClick={reset}>
            {t("actions.discardChanges")}
          </Button>
        )}
        <SubmitButton variant={isDirty ? "primary" : "tertiary"} disabled={!isDirty}>
          {t("actions.saveChanges")}
        </SubmitButton>
      </div>
    </>
  );
}
