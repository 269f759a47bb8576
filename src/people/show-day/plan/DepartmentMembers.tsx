/*
 * Lists who belongs to a department and lets the user add people, remove them and say who leads.
 * Members come in with the department, while the people to choose from are put together from crew
 * and volunteers. The three writes go to the department's own path and share what they refresh and
 * how a failure is told. No copy of the list is kept here, so a change shows once the refreshed
 * department comes in.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { toldApart } from "@/kernel/pickers/told-apart";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Select } from "@/kit/select/Select";
import { useCollection } from "@/workspace/useCollection";
import { showDayPath } from "../../cues";
import { crew as crewList } from "../../crew";
import type { Department, DepartmentMember } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";
import { volunteers as volunteerList } from "../../volunteers";
import { describeShowDayFailure } from "../run-of-show";

/** The people of a department, and who of them leads it. Each change is saved at once. */
export function DepartmentMembers({ department: { id, members } }: { department: Department }) {
  const { t } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  const crew = useCollection(crewList);
  const volunteers = useCollection(volunteerList);
  const path = `${showDayPath(eventId)}/departments/${id}/members`;
  // Refreshes the whole show day, not just the members' path, because the members are read as part
  // of their department.
  const shared = { refreshes: { path: showDayPath(eventId) }, failure: describeShowDayFailure };
  const add = useWrite({
    ...shared,
    // Ids are text here, and the request takes a number. Whoever is added starts as an ordinary
    // member and is made lead by a second write.
    write: ({ kind, personId }: { kind: string; personId: string }, attempt) =>
      apiClient.post(path, { person_kind: kind, person_id: Number(personId), is_lead: false }, attempt),
  });
  const setLead = useWrite({
    ...shared,
    // Sends the opposite of what the row showed when its menu was used. The other members aren't
    // touched, so a department can have several leads.
    write: (member: DepartmentMember, attempt) =>
      apiClient.patch(`${path}/${member.id}`, { is_lead: !member.isLead }, attempt),
  });
  const remove = useWrite({
    ...shared,
    write: (member: DepartmentMember, attempt) => apiClient.delete(`${path}/${member.id}`, attempt),
  });

  // Both kind and id have to match, since crew and volunteers are separate lists: volunteer 7 may
  // be chosen although crew member 7 already belongs.
  const isMember = (kind: string, personId: string) =>
    members.some((member) => member.personKind === kind && member.personId === personId);
  // Only confirmed volunteers can be added. One who is a member already stays listed whatever
  // their status, because the rows come from members. The value joins kind and id, as in crew/7,
  // so it differs between the two lists.
  const people = toldApart(
    [
      ...crew.rows.map(({ id: personId, name, email, role }) => ({ kind: "crew", personId, label: name, email, role })),
      ...volunteers.rows
        .filter(({ status }) => status === "confirmed")
        .map(({ id: personId, fullName, email, role }) => ({
          kind: "volunteer",
          personId,
          label: fullName,
          email,
          role,
        })),
    ].map((person) => ({ ...person, value: `${person.kind}/${person.personId}` })),
  );

  // The select's value stays null, so it is ready for the next person after each choice. It is
  // disabled while an addition is under way, and people who are members already are left out of
  // its options.
  return (
    <section aria-label={t("members.title")} className="tw:flex tw:flex-col tw:gap-2">
      <h3 className="tw:text-sm tw:font-semibold">{t("members.title")}</h3>
      {!members.length && <p className="tw:text-sm tw:text-ink-soft">{t("members.empty")}</p>}
      <RecordList>
        {members.map((member) => (
          <RecordRow
            key={member.id}
            title={member.name}
            notes={[member.role, member.phone && <PhoneLink phone={member.phone} />]}
            rowMenu={[
              {
                label: t(member.isLead ? "members.noLead" : "members.makeLead"),
                onClick: () => setLead.start(member),
              },
              { label: t("actions.remove"), variant: "danger", onClick: () => remove.start(member) },
            ]}
          >
            {member.isLead && <Badge variant="orin" text={t("members.lead")} />}
          </RecordRow>
        ))}
      </RecordList>
      <Select
        isSearchable
        ariaLabel={t("members.add")}
        placeholder={t("members.add")}
        disabled={add.isPending}
        options={people.filter(({ kind, personId }) => !isMember(kind, personId))}
        value={null}
        onChange={(person) => person && add.start(person)}
      />
    </section>
  );
}
