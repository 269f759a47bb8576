import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { SafeHtml } from "@/kit/html/SafeHtml";
import { NotedCell } from "@/kit/table/NotedCell";
import type { AccommodationRecord } from "../accommodations";
import { periodOf, type Stay } from "./stays";

interface PlaceGuestsProps {
  place: AccommodationRecord;
  stays: Stay[];
  mayEdit: boolean;
  onPlace: () => void;
  onEdit: (stay: Stay) => void;
  onRemove: (stay: Stay) => void;
}

/** Who stays at a place, under its row. */
export function PlaceGuests({ place, stays, mayEdit, onPlace, onEdit, onRemove }: PlaceGuestsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const format = useFormat();
  const datesOf = (stay: Stay) => {
    const period = periodOf([stay]);
    return period && format.dayRange(period.first, period.last);
  };
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:py-2">
      {place.specification && <SafeHtml html={place.specification} />}
      {stays.length ? (
        <ul className="tw:divide-y tw:divide-line">
          {stays.map((stay) => (
            <li key={stay.id} className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:py-2">
              <NotedCell notes={datesOf(stay)}>{stay.name}</NotedCell>
              {mayEdit && (
                <RowMenu
                  name={stay.name}
                  actions={[
                    { label: t("editStay"), onClick: () => onEdit(stay) },
                    { label: t("removeStay"), variant: "danger", onClick: () => onRemove(stay) },
                  ]}
                />
              )}
            </li>
          ))}
        </ul>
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
