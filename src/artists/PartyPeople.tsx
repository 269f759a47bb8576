import { RowMenu } from "@/kit/actions/Actions";
import type { PartyPerson } from "./advancing";
import { PersonLine } from "./PersonLine";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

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
    <ul className="tw:divide-y tw:divide-line">
      {people.map((person) => (
        <li key={person.id} className="tw:flex tw:items-center tw:gap-3 tw:py-2.5">
          <div className="tw:min-w-0 tw:grow">
            <div className="tw:font-medium tw:wrap-anywhere">{person.name}</div>
            <PersonLine person={person} />
          </div>
          {canEdit && (
            <RowMenu
              name={person.name}
              actions={[
                { label: t("actions.edit"), onClick: () => onEdit(person) },
                { label: t("actions.remove"), variant: "danger", onClick: () => onRemove(person) },
              ]}
            />
          )}
        </li>
      ))}
    </ul>
  );
}
