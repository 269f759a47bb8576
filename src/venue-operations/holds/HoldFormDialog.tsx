/*
 * Form for placing a hold on a date or changing the details of an existing one; whether a hold is
 * passed decides which. The form's values travel as a HoldDraft from the initial values through
 * the fields to saveHold, which creates or updates. Space and dates can be chosen only for a new
 * hold, together with a notice about whether the space is taken. An edit carries them along as
 * they were.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { SpaceTakenNotice } from "../calendar/SpaceTakenNotice";
import { VenueHold } from "../work/records";
import { spacesQuery } from "../spaces/spaces";
import { lastDayAfterMove } from "../offers/offer-form";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { VenueEventField } from "../work/VenueEventPicker";
import { VenueSpaceField } from "../spaces/VenueSpacePicker";
import { emptyHold, holdDraftOf, saveHold, type HoldDraft } from "./holds";
import { useHoldTexts } from "./useHoldTexts";

/**
 * With a hold, day and spaceId have no effect, since the initial values then come from the hold
 * alone.
 */
interface HoldFormDialogProps {
  /** The hold whose details are changed; without it, a date is held. */
  hold?: VenueHold;
  /** Where the calendar was pressed. */
  day?: string;
  /**
   * Looked up among the loaded spaces; an id that isn't found there counts as no space pressed.
   */
  spaceId?: string;
  onClose: () => void;
}

/**
 * The empty defaults match the blank fields of emptyHold, so the form starts with strings whether
 * or not the calendar was pressed.
 */
export function HoldFormDialog({ hold, day = "", spaceId = "", onClose }: HoldFormDialogProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "holds" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const { brandId } = useVenueWork();
  const { rankText } = useHoldTexts();
  const { data: spaces = [] } = useQuery(spacesQuery(brandId));
  // The id decides between creating and updating. A new hold's message names the rank from the
  // server's answer, as the place in the queue isn't known before; without a readable answer there
  // is no such text.
  const save = useVenueWrite({
    write: (draft: HoldDraft, attempt) => saveHold(brandId, hold?.id, draft, attempt),
    success: (saved) => (hold ? t("updated") : saved && t("placedAs", { rank: rankText(saved.rank) })),
  });
  // Undefined until the spaces have loaded, so the intro is the general one and the name field
  // isn't marked as first until then.
  const pressed = spaces.find(({ id }) => id === spaceId);

  // Follows the values in the form, not the ones it opened with: if the calendar was pressed on
  // one space and the user picks another, the sentence names the other. Opened without a pressed
  // space, it stays general even after a choice.
  function introOf({ spaceId: chosen, startsOn }: HoldDraft): string {
    if (hold) return t("form.editIntro");
    const space = pressed && spaces.find(({ id }) => id === chosen);
    return space && startsOn
      ? sentences(t("form.holding", { date: format.venueDay(startsOn), space: space.name }), t("form.intro"))
      : t("form.intro");
  }

  // A new hold starts with the pressed day as both first and last day. While the two are equal,
  // moving the first day moves the last along: 5 to 5 June becomes 8 to 8 June. Once they differ,
  // lastDayAfterMove works out the new end from the old range. An edit starts from holdDraftOf,
  // and valuesOf runs a copy through the same function, so both have the same shape. The extra
  // details are folded away for a new hold and open for an edit.
  return (
    <VenueFormDialog
      title={t(hold ? "form.editTitle" : "form.title")}
      submitLabel={hold ? undefined : t("form.submit")}
      draftPlace={hold && `hold/${hold.id}`}
      initialValues={hold ? holdDraftOf(hold) : { ...emptyHold, spaceId, startsOn: day, endsOn: day }}
      valuesOf={(copy) => holdDraftOf(parse(VenueHold, copy))}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, values: { startsOn, endsOn }, patch }) => (
        <>
          <p className="tw:text-ink-soft">{introOf(values)}</p>
          {!hold && (
            <>
              <VenueSpaceField name="spaceId" required={t("form.errors.space")} />
              <FieldRow>
                <DateField
                  name="startsOn"
                  label={t("form.startsOn")}
                  required={t("form.errors.date")}
                  onChange={(first) =>
                    patch({
                      startsOn: first,
                      endsOn: endsOn === startsOn ? first : lastDayAfterMove(endsOn, startsOn, first),
                    })
                  }
                />
                <DateField
                  name="endsOn"
                  label={t("form.endsOn")}
                  hint={t("form.endsOnHint")}
                  check={(last) => last < startsOn && t("form.errors.dateOrder")}
                />
              </FieldRow>
              <SpaceTakenNotice
                isOpen
                {...values}
                brandId={brandId}
                firstDay={startsOn}
                lastDay={endsOn}
                name={values.holdFor}
              />
            </>
          )}
          <TextField
            name="holdFor"
            label={t("form.holdFor")}
            hint={t("form.holdForHint")}
            required={t("form.errors.holdFor")}
            isFirst={!!hold || !!pressed}
          />
          <DisclosurePanel title={t("form.more")} defaultOpen={!!hold}>
            <div className="tw:flex tw:flex-col tw:gap-4">
              <FieldRow>
                <TimeField name="startTime" label={t("form.startTime")} />
                <TimeField name="endTime" after="startTime" label={t("form.endTime")} />
                <TextField name="contactName" label={t("form.contactName")} />
                <TextField
                  name="contactEmail"
                  type="email"
                  label={t("form.contactEmail")}
                  check={(email) => !isValidEmail(email.trim()) && common("invalidEmail")}
                />
              </FieldRow>
              <DateField
                name="expiresOn"
                label={t("form.expiresOn")}
                hint={sentences(
                  t("form.expiresOnHint"),
                  !!values.eventId && hold?.status !== "confirmed" && t("eventLoses"),
                )}
              />
              <VenueEventField name="eventId" hint={t("form.eventHint")} />
            </div>
          </DisclosurePanel>
        </>
      )}
    </VenueFormDialog>
  );
}
