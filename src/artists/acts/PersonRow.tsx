/*
 * Lays one traveller out as a list row with the name as its title and the role, email, diet and
 * room as notes, where diet and room are put into words only if they are filled.
 */
import type { Actions } from "@/kit/actions/Actions";
import { RecordRow } from "@/kit/display/RecordList";
import type { ReadPerson } from "../advancing";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";

interface PersonRowProps {
  person: ReadPerson;
  rowMenu?: Actions | false;
}

/** Somebody in a travel party, and what is known of them. */
export function PersonRow({ person: { name, role, email, dietary, room }, rowMenu }: PersonRowProps) {
  const { t, needLabel } = useAdvancePlanLabels();
  return (
    <RecordRow
      title={name}
      notes={[role, email, dietary && needLabel(dietary), room && t("party.roomLabel", { room })]}
      rowMenu={rowMenu}
    />
  );
}
