import { labelled } from "@/kit/values/labelled";
import { usePeopleLabels } from "@/people/usePeopleLabels";

/** What whoever takes a shift must be able to do, and should know. */
export function ShiftNotes({ shift: { skill, notes } }: { shift: { skill: string | null; notes: string | null } }) {
  const { t } = usePeopleLabels();
  return (
    <>
      {skill && <span className="tw:block tw:text-sm">{labelled(t("mine.skill"), skill)}</span>}
      {notes && <span className="tw:block tw:text-sm tw:whitespace-pre-line">{notes}</span>}
    </>
  );
}
