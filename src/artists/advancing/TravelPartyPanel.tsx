/*
 * Lists the people who travel with an act, and opens the forms to add, edit or paste them. The
 * party and the allowances are separate queries, and the people are shown without waiting for the
 * allowances. Two pieces of local state decide which modal is open, while the saving goes through
 * the actions of `useAdvancePlanActions`, which the modals receive as props.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { allowancesQuery, type PartyPerson } from "../advancing";
import { PartyPeople } from "../PartyPeople";
import { PasteTravelPartyModal } from "../PasteTravelPartyModal";
import { PersonFormModal } from "../PersonFormModal";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import type { AdvancePanelProps } from "./AdvanceDrawer";
import { partyQuery } from "./plan";
import { useAdvancePlanActions } from "./useAdvancePlanActions";

/** Who travels with an act. */
export function TravelPartyPanel({ eventId, advance, canEdit }: AdvancePanelProps) {
  const { t, allowanceLine, kindLabel } = useAdvancePlanLabels();
  const party = useQuery(partyQuery(eventId, advance.id));
  const { data: allowances } = useQuery(allowancesQuery(eventId, advance.id));
  // Undefined while the allowances load, and also when there is none for rooms. The card then
  // simply gets no subtitle.
  const rooms = allowances?.items.find(({ kind }) => kind === "rooms");
  const { previewParty, addPeople, updatePerson, removePerson } = useAdvancePlanActions(eventId, advance.id);
  // Holds the chosen person, "new" for a form to add people, or undefined when the form is closed.
  const [edited, setEdited] = useState<PartyPerson | "new">();
  const [isPasting, setPasting] = useState(false);
  // Worked out on each render from the latest party data, so it isn't kept as a second state.
  // Whether the form is open depends on `edited`, not on this value.
  const person = currentOf(party.data, edited);

  // Without `canEdit` this is false, so the card gets no buttons. The list needs `canEdit` as
  // well, since its own actions are passed in regardless.
  const buttons = canEdit && (
    <div className="tw:flex tw:flex-wrap tw:gap-2">
      <Button size="sm" variant="tertiary" onClick={() => setPasting(true)}>
        {t("party.pasteList")}
      </Button>
      <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setEdited("new")}>
        {t("party.add")}
      </Button>
    </div>
  );
  return (
    <Card
      title={t("party.title")}
      subtitle={rooms && labelled(kindLabel("rooms"), allowanceLine(rooms))}
      rightAction={buttons}
    >
      <LoadState of={party} empty={<EmptyState iconName="people" title={t("party.empty")} />}>
        {(people) => <PartyPeople people={people} canEdit={canEdit} onEdit={setEdited} onRemove={removePerson.start} />}
      </LoadState>
      {edited && (
        <PersonFormModal
          person={person}
          onAdd={addPeople}
          onChange={updatePerson}
          onClose={() => setEdited(undefined)}
        />
      )}
      <PasteTravelPartyModal
        isOpen={isPasting}
        listed={party.data ?? []}
        isReading={previewParty.isPending}
        isSaving={addPeople.isPending}
        onRead={previewParty}
        onAdd={addPeople}
        onClose={() => setPasting(false)}
      />
      {removePerson.dialog}
    </Card>
  );
}
