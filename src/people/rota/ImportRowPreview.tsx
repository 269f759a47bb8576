import { useSmallItemsLabels } from "../useSmallItemsLabels";
import type { ShiftImportRow } from "./shift-imports";

/** A row of the sheet: the shift that it makes, with the year where its day has passed, or what is wrong with it. */
export function ImportRowPreview({ row: { problems, shift }, isPast }: { row: ShiftImportRow; isPast: boolean }) {
  const { t, format, dayTimeLabel, clockLabel } = useSmallItemsLabels();
  if (problems.length)
    return problems.map(({ code, message }) => (
      <div key={code} className="tw:text-danger">
        {(code === "other" && message) || t([`import.problems.${code}`, "import.problems.other"])}
      </div>
    ));
  if (!shift) return null;
  const details = [
    `${isPast ? format.venueTime(shift.startsAt) : dayTimeLabel(shift.startsAt)}–${clockLabel(shift.endsAt)}`,
    t("import.people", { count: shift.headcountNeeded }),
    shift.stageName,
    shift.zone,
    shift.minAge && t("import.minAge", { age: shift.minAge }),
  ];
  return (
    <>
      <div>{[shift.department, shift.role].filter(Boolean).join(" · ")}</div>
      <div className="tw:text-sm tw:text-ink-soft">{details.filter(Boolean).join(" · ")}</div>
    </>
  );
}
