/*
 * Lists the people an organisation brings, in groups, and lets it add, change, picture and remove
 * them while the portal is open. Each group keeps its own state for which dialog is open and for
 * whom, so a dialog always works on the group it was opened from. The dialogs are loaded apart
 * from the page, and the rows only set the state that opens them. Removing goes through the
 * action's own dialog, which is drawn at the end of the group.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { AllowanceLine } from "@/people/AllowanceLine";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../later-dialog";
import { detailsOf, type PeopleData, type PeopleGroup, type Person } from "./people";
import type { OrganisationSectionProps } from "./sections";
import { useOrganisationPeopleActions } from "./useOrganisationPeopleActions";

/**
 * Made once, outside the components: made while drawing, each would be a new component every time
 * and would lose its state. The import is unwrapped to the named component that laterDialog
 * expects.
 */
const PersonForm = laterDialog(async () => (await import("./PersonForm")).PersonForm);
const PeopleListModal = laterDialog(async () => (await import("./PeopleListModal")).PeopleListModal);
const PhotoDialog = laterDialog(async () => (await import("./PersonPhotoModal")).PhotoDialog);

/** Whom the organisation brings. */
export function PeopleSection({ token, data, closed }: OrganisationSectionProps<PeopleData>) {
  // An organisation without groups gets a line saying so in place of an empty card.
  const { t } = useOrganisationLabels();
  const { groups } = data;
  return (
    <Card title={t("page.people.title")} contentClassName="tw:flex tw:flex-col tw:gap-6">
      {groups.map((group) => (
        <Group key={group.groupId} token={token} group={group} closed={closed} />
      ))}
      {!groups.length && <p className="tw:text-ink-soft">{t("page.people.noPasses")}</p>}
    </Card>
  );
}

/**
 * Closing takes away the row menus and the buttons for adding, but the people and their photo
 * badges can still be seen.
 */
function Group({ token, group, closed }: { token: string; group: PeopleGroup; closed: boolean }) {
  const { t, dateTimeLabel } = useOrganisationLabels();
  // Called in each group, so that the removal and its dialog belong to the group whose row was
  // chosen.
  const { removePerson } = useOrganisationPeopleActions(token);
  // Undefined means that the form is closed, "new" that it is open and empty, and a person that it
  // is open to change that one. "new" is turned into no person before it reaches the form.
  const [edited, setEdited] = useState<Person | "new">();
  const [isListing, setListing] = useState(false);
  // Kept as the person was when chosen. The photo dialog looks for the same id among the current
  // people first, so that it shows a photo added meanwhile, and falls back on this one if the
  // person has left the list.
  const [pictured, setPictured] = useState<Person>();
  const { name, people, quota, cutoffAt } = group;
  // No quota means no limit, hence Infinity. A quota of 5 with 3 people leaves 2; a quota of 2
  // with 3 people, as after it was lowered, gives 0 and not -1.
  const remaining = quota === null ? Infinity : Math.max(0, quota - people.length);
  // Without a cutoff the label is empty and the line about it isn't drawn.
  const cutoff = dateTimeLabel(cutoffAt);
  // A full group loses both ways of adding, one by one and by list, while its people can still be
  // changed or removed.
  const canAdd = !closed && remaining > 0;
  return (
    <section aria-label={name} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-col tw:gap-1.5">
        <h3 className="tw:font-medium tw:wrap-anywhere">{name}</h3>
        <AllowanceLine allowance={{ quota, named: people.length, remaining }} />
        {cutoff && <p className="tw:text-sm tw:text-ink-soft">{t("page.people.neededBy", { date: cutoff })}</p>}
      </div>
      {people.length > 0 && (
        <RecordList>
          {people.map((person) => (
            <RecordRow
              key={person.id}
              title={person.personName}
              notes={detailsOf(person)}
              rowMenu={
                !closed && [
                  { label: t("actions.edit"), onClick: () => setEdited(person) },
                  { label: t("page.people.photo"), onClick: () => setPictured(person) },
                  {
                    label: t("page.person.remove"),
                    variant: "danger",
                    // The group goes along with the person, as the action serves the whole
                    // organisation and isn't told otherwise which group is meant.
                    onClick: () => removePerson.start({ person, group }),
                  },
                ]
              }
            >
              {person.hasPhoto && <Badge variant="success" size="small" text={t("page.people.hasPhoto")} />}
              {!closed && !person.hasPhoto && (
                <Button
                  size="sm"
                  variant="tertiary"
                  aria-label={labelled(t("page.people.addPhoto"), person.personName)}
                  onClick={() => setPictured(person)}
                >
                  {t("page.people.addPhoto")}
                </Button>
              )}
            </RecordRow>
          ))}
        </RecordList>
      )}
      {canAdd && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setEdited("new")}>
            {t("page.people.add")}
          </Button>
          <Button variant="tertiary" onClick={() => setListing(true)}>
            {t("page.people.addList")}
          </Button>
        </div>
      )}
      <PersonForm
        isOpen={!!edited}
        token={token}
        group={group}
        person={edited === "new" ? undefined : edited}
        onClose={() => setEdited(undefined)}
      />
      <PeopleListModal isOpen={isListing} token={token} group={group} onClose={() => setListing(false)} />
      <PhotoDialog
        isOpen={!!pictured}
        token={token}
        person={people.find(({ id }) => id === pictured?.id) ?? pictured ?? null}
        onClose={() => setPictured(undefined)}
      />
      {removePerson.dialog}
    </section>
  );
}
