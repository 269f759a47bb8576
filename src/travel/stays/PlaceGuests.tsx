/*
 * Shows what lies under one place's row: its specification as HTML, then the people staying there,
 * or a line saying nobody does. It holds no state and changes nothing itself. The edit, remove and
 * place choices go up through the callbacks, and the parent decides what opens.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { SafeHtml } from "@/kit/html/SafeHtml";
import type { AccommodationRecord } from "../accommodations";
import { periodOf, type Stay } from "./stays";

interface PlaceGuestsProps {
  place: AccommodationRecord;
  stays: Stay[];
  /**
   * Without it the rows get no menu and the button for placing somebody is left out; the list
   * itself stays readable.
   */
  mayEdit: boolean;
  onPlace: () => void;
  onEdit: (stay: Stay) => void;
  onRemove: (stay: Stay) => void;
}

/** Who stays at a place, under its row. */
export function PlaceGuests({ place, stays, mayEdit, onPlace, onEdit, onRemove }: PlaceGuestsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const format = useFormat();
  // Wraps the single stay in an array because `periodOf` takes a list. When it yields no period,
  // the falsy result is passed on as the row's notes in place of a date range.
  const datesOf = (stay: Stay) => {
    const period = periodOf([stay]);
    return period && format.dayRange(period.first, period.last);
  };
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:py-2">
      {place.specification && <SafeHtml html={place.specification} />}
      {stays.length ? (
        <RecordList>
          {stays.map((stay) => (
            <RecordRow
              key={stay.id}
              title={stay.name}
              notes={datesOf(stay)}
              rowMenu={
                mayEdit && [
                  { label: t("editStay"), onClick: () => onEdit(stay) },
                  { label: t("removeStay"), variant: "danger", onClick: () => onRemove(stay) },
                ]
              }
            />
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("nobody")}</p>
      )}
      {mayEdit && (
        <Button size="sm" variant="tertiary" fitContent onClick={onPlace}>
          {t("placeHere")}
        </Button>
      )}
    </div>
  );
}
