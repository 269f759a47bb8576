/*
 * Lists the volunteers with their contact details, shifts, compensation and status, and offers to
 * add, edit, import, decline or move them on. A status change from the row steps goes through
 * setStatus, which picks one of two ways by what the user may do. Declining passes through a
 * question first if a place would be lost. Adding and editing are left to VolunteerForm.
 */
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { ContactCell } from "@/kit/table/ContactCell";
import { NotedCell } from "@/kit/table/NotedCell";
import { sentences } from "@/kit/values/sentences";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { volunteers, type Volunteer } from "../volunteers";
import { useVolunteerImport } from "./useVolunteerImport";
import { useVolunteerProgrammeActions, type VolunteerDecision } from "./useVolunteerProgrammeActions";
import { ACCEPTED, canDecline, isAccepted, maySetAnyStatus, NEXT_STATUS } from "./volunteer-steps";
import { VolunteerForm } from "./VolunteerForm";

/**
 * Statuses that count as a decision. A status missing here gives undefined, and setStatus then
 * makes an ordinary change even for those who only suggest.
 */
const DECISIONS: Partial<Record<string, VolunteerDecision>> = { confirmed: "accept", declined: "decline" };

/** The people who help, with what they have done and get for it. */
export function VolunteerRoster() {
  const { t } = useVolunteeringLabels();
  const format = useFormat();

  const workspace = useWorkspace();
  const { change } = useCollection(volunteers);
  const { decide } = useVolunteerProgrammeActions(workspace.eventId);
  const question = useConfirm();
  // True for those who may not set any status they like. It sends their decisions through decide,
  // takes removal away, and drops the reminder to tell the volunteer from the decline question.
  const onlySuggests = !maySetAnyStatus(workspace);
  const imports = useVolunteerImport();

  // Moving to "confirmed" while onlySuggests holds starts an "accept" decision with decide. The
  // same step by somebody with full rights changes the record directly, as does a status outside
  // DECISIONS for anybody.
  function setStatus(volunteer: Volunteer, status: string): void {
    const decision = DECISIONS[status];
    // The decision is sent with notify off, so the subject and message are left blank. The return
    // matters: without it the status would also be changed directly.
    if (onlySuggests && decision)
      return decide.start({ people: [volunteer], decision, notify: false, subject: "", message: "" });
    // The notice appears only once the change has succeeded. The empty second handler keeps a
    // rejection from going unhandled.
    void change(volunteer, { status }).then(
      () => notifySuccess(t("roster.statusUpdated")),
      () => {},
    );
  }

  async function decline(volunteer: Volunteer) {
    // Somebody not accepted has no place to lose, so the || skips the question and declines at
    // once. For an accepted volunteer it waits for the answer, which needs question.dialog
    // rendered inside the list below.
    const isSure =
      !isAccepted(volunteer) ||
      (await question.confirm({
        title: t("decide.titleDecline", { count: 1 }),
        message: sentences(t("decide.losesPlace", { count: 1 }), !onlySuggests && t("decide.tellThem")),
        confirmLabel: t("decide.decline"),
        tone: "danger",
      }));
    // Goes through setStatus and not straight to change, so that declining follows the same split
    // between deciding and changing as the other steps.
    if (isSure) setStatus(volunteer, "declined");
  }

  return (
    <ListSection
      of={volunteers}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "users", title: t("roster.emptyTitle"), hint: t("roster.emptyBody") }}
      noMatches={t("applications.emptyFiltered")}
      {...imports}
      add={t("roster.add")}
      form={(volunteer, { onClose }) => <VolunteerForm volunteer={volunteer} onClose={onClose} />}
      removal={
        onlySuggests
          ? undefined
          : (volunteer) => ({
              title: t("roster.removeTitle", { name: volunteer.fullName }),
              message: sentences(t("roster.removeBody"), volunteer.status === "confirmed" && t("decide.tellThem")),
              label: t("roster.remove"),
              notice: t("roster.removed"),
            })
      }
      views={[
        { value: "all", label: t("applications.groups.all") },
        ...ACCEPTED.map((value) => ({
          value,
          label: t(`status.${value}`),
          // One view for each accepted status, matched exactly. People with other statuses turn up
          // only under "all", which has no test of its own.
          has: ({ status }: Volunteer) => status === value,
        })),
      ]}
      viewsParameter="status"
      searched={({ fullName, email, phone, role }) => [fullName, email, phone, role]}
      initialSort={{ key: "fullName", direction: "asc" }}
      stepsOf={(volunteer) => {
        // Undefined for a status with no next one. That step then drops out, and likewise the
        // decline step when canDecline says no, so a row can end up with no steps.
        const next = NEXT_STATUS[volunteer.status];
        return [
          next && { label: t(`roster.steps.${next}`), onClick: () => setStatus(volunteer, next) },
          canDecline(volunteer) && { label: t("decide.decline"), onClick: () => void decline(volunteer) },
        ];
      }}
      columns={[
        {
          key: "fullName",
          title: t("hours.name"),
          sortable: true,
          width: "minmax(150px, 2fr)",
          render: ({ fullName, role }) => (
            <NotedCell notes={role}>
              <span className="tw:font-medium tw:text-ink">{fullName}</span>
            </NotedCell>
          ),
        },
        {
          key: "email",
          title: t("detail.contact"),
          width: "minmax(230px, 4fr)",
          render: ({ email, phone }) => <ContactCell email={email} phone={phone} />,
        },
        {
          key: "shiftsCompletedCount",
          title: t("roster.shifts"),
          sortable: true,
          width: "minmax(110px, 1fr)",
          // Compared with null and not just tested for truth, so that 0 hours are still noted. The
          // number keeps exactly one decimal: 12 reads as 12.0 and 7.25 is rounded to one place.
          render: ({ shiftsCompletedCount, shiftsPlannedCount, hoursTotal }) => (
            <NotedCell
              notes={
                hoursTotal !== null &&
                t("hours.hoursCell", {
                  hours: format.number(hoursTotal, { minimumFractionDigits: 1, maximumFractionDigits: 1 }),
                })
              }
            >
              {shiftsCompletedCount}/{shiftsPlannedCount}
            </NotedCell>
          ),
        },
        {
          key: "compensationKind",
          title: t("roster.compensation"),
          width: "minmax(130px, 1.5fr)",
          // The raw value is passed along as the text to show when a kind has no label.
          render: ({ compensationKind }) => t(`roster.compensations.${compensationKind}`, compensationKind),
        },
        {
          key: "status",
          title: t("columns.status"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(120px, 1fr)",
          render: ({ status }) => <StatusBadge status={status} texts="eventVolunteering:status" />,
        },
      ]}
    >
      {question.dialog}
    </ListSection>
  );
}
