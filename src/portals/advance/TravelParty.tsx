/*
 * Lists the people who travel and lets the act's team add, change, remove or paste them until the
 * sign-off. Both dialogs write through the same addPeople from usePartyActions, and what they
 * saved comes back with the page. The section that asks about the party is handed in as children
 * and stands at the foot of the card.
 */
import { useState, type ReactNode } from "react";
import type { PartyPerson } from "@/artists/advancing";
import { PartyPeople } from "@/artists/PartyPeople";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { laterDialog } from "../later-dialog";
import type { PortalPartProps } from "./advance-link";
import { sectionElementId } from "./SectionEditor";
import { usePartyActions } from "./useAdvancePortalActions";

/**
 * This dialog and the next are imported dynamically, so their code needn't come with the page.
 */
const PasteTravelPartyModal = laterDialog(
  async () => (await import("@/artists/PasteTravelPartyModal")).PasteTravelPartyModal,
);
const PersonFormModal = laterDialog(async () => (await import("@/artists/PersonFormModal")).PersonFormModal);

/** Who travels with an act, with whatever else is asked about them. */
export function TravelParty({ token, page, children }: PortalPartProps & { children: ReactNode }) {
  const { t } = useAdvancePlanLabels();
  const { previewParty, addPeople, updatePerson, removePerson } = usePartyActions(token);
  // Has three states: undefined for a closed dialog, "new" for an empty form, or the person as
  // they were when Edit was pressed. The dialog isn't given that copy but the one that currentOf
  // returns for the present list.
  const [edited, setEdited] = useState<PartyPerson | "new">();
  const [isPasting, setPasting] = useState(false);
  const { people, summary } = page.party;
  // As somebody else may have changed them since.
  const person = currentOf(people, edited);
  // Takes away the buttons here and the actions in the list. The dialogs don't depend on it, so
  // one that is open when a sign-off arrives stays open with what was typed.
  const canEdit = !page.advance.signedOff;
  // The card has the id that goTo looks for under "travel_party", because the editor inside
  // renders without one. The subtitle needs both a summary, which may be absent, and at least one
  // person.
  return (
    <Card
      id={sectionElementId("travel_party")}
      title={t("party.title")}
      subtitle={summary && people.length ? t("portal.party", { ...summary, count: summary.people }) : undefined}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {people.length > 0 ? (
        <PartyPeople people={people} canEdit={canEdit} onEdit={setEdited} onRemove={removePerson.start} />
      ) : (
        <p className="tw:text-ink-soft">{t("party.empty")}</p>
      )}
      {canEdit && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setEdited("new")}>
            {t("party.add")}
          </Button>
          <Button variant="tertiary" onClick={() => setPasting(true)}>
            {t("party.pasteList")}
          </Button>
        </div>
      )}
      {children && <div className="tw:border-t tw:border-line tw:pt-4">{children}</div>}
      <PersonFormModal
        isOpen={!!edited}
        person={person}
        onAdd={addPeople}
        onChange={updatePerson}
        onClose={() => setEdited(undefined)}
      />
      <PasteTravelPartyModal
        isOpen={isPasting}
        listed={people}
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
