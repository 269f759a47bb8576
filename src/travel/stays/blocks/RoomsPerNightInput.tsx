/*
 * Edits the room counts inside the surrounding form's draft, as one number or as a field per
 * night. A single night shows the one number even when `varies` is set, just as roomsInput sends
 * it.
 */
import { useTranslation } from "react-i18next";
import { CheckboxField, NumberField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import type { RoomsDraft } from "./block-draft";
import { useHotelBlockFormat } from "./useHotelBlockFormat";

/** How many rooms are held: the same every night, or a number for each. */
export function RoomsPerNightInput({ nights }: { nights: string[] }) {
  const { t } = useTranslation("eventHotelBlocks");
  const { day } = useHotelBlockFormat();
  const { values, set } = useForm<RoomsDraft>();
  const mayVary = nights.length > 1;
  const invalid = t("errors.codes.rooms_invalid");

  // Ticking the box fills each night from its earlier number or else the common one: 20 over three
  // nights becomes 20, 20, 20. Nights outside the run are dropped. Unticking leaves the numbers by
  // night in the draft.
  function vary(varies: boolean) {
    if (varies)
      set("perNight", Object.fromEntries(nights.map((night) => [night, values.perNight[night] ?? values.each])));
  }

  return (
    <>
      {values.varies && mayVary ? (
        <div className="tw:grid tw:grid-cols-2 tw:items-end tw:gap-3 tw:sm:grid-cols-3">
          {nights.map((night) => (
            <NumberField
              key={night}
              name={`perNight.${night}`}
              label={day(night)}
              unreadable={invalid}
              required={invalid}
            />
          ))}
        </div>
      ) : (
        <NumberField
          name="each"
          label={t("form.roomsEachNight")}
          hint={t("form.roomsEachNightHint")}
          unreadable={invalid}
          required={invalid}
        />
      )}
      <CheckboxField name="varies" label={t("form.roomsVary")} disabled={!mayVary} onChange={vary} />
    </>
  );
}
