/*
 * Records what the holder of a pass can't eat, either as a note or as a clear "none", and hands
 * the updated card back through `onRecorded`. The form starts from what is known, with recorded
 * needs written into the note, because saving replaces everything. The version it started from
 * goes along, and if the server reports a conflict, its copy is put on the card before the failure
 * is reported.
 */
import { useTranslation } from "react-i18next";
import { conflictCopyOf, isVersionConflict } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { useWrite } from "@/kernel/form/useWrite";
import { comma } from "@/kit/values/sentences";
import { plain } from "@/kit/values/typed-search";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { DeskDietary, passSearches, type DeskPassCard } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";
import { hasSaidNeeds } from "./verdict";

interface FoodNeedsDialogProps {
  isOpen?: boolean;
  eventId?: string;
  card: DeskPassCard;
  onRecorded: (card: DeskPassCard) => void;
  onClose: () => void;
}

/** Finds "Gluten free" in "gluten-free, please". */
const unhyphened = (text: string) => plain(text).replaceAll("-", " ");

export function FoodNeedsDialog({ isOpen, eventId, card, onRecorded, onClose }: FoodNeedsDialogProps) {
  const { t } = useTranslation("eventCrewMeals", { keyPrefix: "foodNeeds" });
  const { t: tNeed } = useTranslation("eventDesk", { keyPrefix: "needs" });
  const transport = useDeskTransport(eventId);
  const { personName: name, dietary } = card;
  // Needs the note already mentions aren't added again: with the label "Gluten free" and the note
  // "gluten-free, please", the field starts with the note alone. "other" is added only where there
  // is no note, since a note says more.
  const notInNote = dietary.needs
    .filter((need) => !dietary.note || need !== "other")
    .map((need) => tNeed(need, need))
    .filter((need) => !unhyphened(dietary.note).includes(unhyphened(need)));
  // What is said of their party isn't part of it.
  const take = (now: DeskDietary) => onRecorded({ ...card, dietary: { ...now, partyNote: dietary.partyNote } });
  const save = useWrite({
    async write({ none, note, version }: { none: boolean; note: string; version: number }) {
      // The tick wins over the text: a note typed before ticking "none" isn't sent.
      const needs = none ? { no_needs: true as const } : { note: note.trim() };
      try {
        return await transport.recordDietary(card.id, needs, version);
      } catch (failure) {
        // This is false for other failures, and also for a conflict that brings no copy, so the
        // card is then left as it was.
        const copy = isVersionConflict(failure) && conflictCopyOf(failure);
        if (copy) take(parse(DeskDietary, copy));
        // Thrown on even after the card was updated, because nothing was saved and `useWrite` has
        // to report the failure.
        throw failure;
      }
    },
    onSuccess(now) {
      take(now);
      // Search results hold cards too and would otherwise go on showing the old needs. Nobody
      // waits for this.
      void refresh({ path: passSearches(transport) });
    },
    success: t("saved", { name }),
    failure: (failure) => describeSectionFailure("eventCrewMeals", failure),
  });
  // The box starts ticked only if the holder has answered and neither a note nor a need is
  // recorded. Without the tick, a note of nothing but spaces is refused.
  return (
    <FormDialog
      isOpen={isOpen}
      title={t("title", { name })}
      initialValues={{
        none: hasSaidNeeds(card) && !dietary.note && !dietary.needs.length,
        // Saving replaces all that is known, also what the note doesn't say.
        note: [...notInNote, dietary.note].filter(Boolean).join(comma()),
        version: dietary.version,
      }}
      validate={({ none, note }) => (none || note.trim() ? {} : { note: t("required") })}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <CheckboxField name="none" label={t("none")} />
          {!values.none && (
            <TextAreaField
              name="note"
              label={t("label")}
              hint={t("hint")}
              placeholder={t("placeholder")}
              rows={3}
              maxLength={500}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
