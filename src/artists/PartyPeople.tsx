/*
 * Draws a travel party as rows and keeps no state; the menu of a row, there only with `canEdit`,
 * hands its person back to the caller.
 */
import { RecordList } from "@/kit/display/RecordList";
import type { PartyPerson } from "./advancing";
import { PersonRow } from "./acts/PersonRow";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

/**
 * Both callbacks get the whole person, not an id, so the caller has the values to edit at hand.
 */
interface PartyPeopleProps {
  people: readonly PartyPerson[];
  canEdit: boolean;
  onEdit: (person: PartyPerson) => void;
  onRemove: (person: PartyPerson) => void;
}

/** Those who travel with an act. */
export function PartyPeople({ people, canEdit, onEdit, onRemove }: PartyPeopleProps) {
  const { t } = useAdvancePlanLabels();
  return (
    <RecordList>
      {people.map((person) => (
        <PersonRow
          key={person.id}
          person={person}
          rowMenu={
            canEdit && [
              { label: t("actions.edit"), onClick: () => onEdit(person) },
              { label: t("actions.remove"), variant: "danger", onClick: () => onRemove(person) },
            ]
          }
        />
      ))}
    </RecordList>
  );
}
