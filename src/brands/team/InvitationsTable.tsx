/*
 * Lists a team's invitations in a searchable table, with a menu to resend or cancel them. The rows
 * arrive from the caller; here they are ordered, filtered by the search text and given the actions
 * that their status and the user's role allow. Both actions go through `useWrite`, and cancelling
 * asks first.
 */
import { useWrite } from "@/kernel/form/useWrite";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Roles } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { searchFor } from "@/kit/values/typed-search";
import { membersPath } from "../team-invitations";
import { RoleName } from "./RoleName";
import { byFirstNameDescending, nameOf } from "./team-rules";
import { cancelInvitation, resendInvitation, type Invitation, type Team } from "../team-service";
import { useTeamTexts } from "./team-texts";

export function InvitationsTable({ team, invitations }: { team: Team; invitations: Invitation[] }) {
  const { t, say, roleLabel } = useTeamTexts(team.scope);
  const isSupportStaff = useAppSelector(({ auth }) => Roles.is_ks_support_or_client_support(auth.user?.ksRole));
  // The prefix sets this table's search apart from that of other lists on the page.
  const { search } = useListAddress({ prefix: "invitations-" }).controls.filterBar;
  // Names nothing to refresh, unlike cancelling, which changes the list.
  const resend = useWrite({
    isLetter: true,
    write: (invitation: Invitation, attempt) => resendInvitation(team, invitation, attempt),
    success: say("resent"),
  });
  const cancel = useWrite({
    write: cancelInvitation,
    refreshes: { path: membersPath(team.scope, team.id) },
    success: t("invitationCancelled"),
    // The question appears through `cancel.dialog`, which has to stay in the markup below.
    confirm: ({ email, role }) => ({
      title: say("cancelTitle"),
      message: say("cancelQuestion", { email, role: roleLabel(role) }),
      confirmLabel: t("cancelInvitation"),
      cancelLabel: t("keepInvitation"),
      tone: "danger",
    }),
  });

  const isFound = searchFor(search.value);
  const columns: DataTableColumn<Invitation>[] = [
    {
      key: "email",
      title: t("headerMember"),
      width: "minmax(220px, 3fr)",
      // Without a name the email takes its place, and the second line stays empty so that the
      // address isn't shown twice.
      render: (row) => (
        <PersonCell variant="condensed" name={nameOf(row) || row.email} email={nameOf(row) && row.email} />
      ),
    },
    {
      key: "role",
      title: t("headerRole"),
      width: "minmax(140px, 1.5fr)",
      isMobileSummary: true,
      render: ({ role }) => <RoleName value={role} label={roleLabel(role)} />,
    },
    {
      key: "status",
      title: t("headerStatus"),
      width: "minmax(180px, 1fr)",
      isMobileSummary: true,
      render: ({ status }) => <StatusBadge status={status} text={t(`invitationStatus.${status}`)} />,
    },
  ];

  // Only a tour's invitations are sorted here; others keep the order they came in. `toSorted`
  // makes a copy, so the caller's array isn't rearranged.
  const rows = team.scope === "tour" ? invitations.toSorted(byFirstNameDescending) : invitations;
  // An empty id means that the server doesn't list the invitation yet, so there is no menu for it.
  // Support staff get none for a brand's team. A disabled invitation can be cancelled but not
  // resent.
  const hasActions = ({ id, status }: Invitation) =>
    !!id && (status === "pending" || status === "disabled") && !(team.scope === "brand" && isSupportStaff);
  // The search covers both the stored role and its translated label, so either finds a row. The
  // placeholder counts the rows before filtering. Rows without an id are told apart by email and
  // place, since two of them may share an email.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FilterBar search={{ ...search, placeholder: say("searchInvitations", { count: rows.length }) }} />
      <DataTable
        aria-label={say("invitations")}
        className={`${team.scope}-team-invitations-table`}
        variant="embedded"
        columns={columns}
        data={rows.filter((row) => isFound(nameOf(row), row.email, row.role, roleLabel(row.role)))}
        getRowId={({ id, email }, place) => id || `${email}-${place}`}
        isPaginationEnabled
        initialPageSize={10}
        pageSizeOptions={[10, 50, 100]}
        emptyViewProps={{ emptyDataTitle: t("noInvitationsMatch") }}
        rowMenu={(row) =>
          hasActions(row)
            ? [
                row.status === "pending" && {
                  label: t("resend"),
                  startIcon: "refresh",
                  onClick: () => resend.start(row),
                },
                { label: t("cancel"), startIcon: "cross", variant: "danger", onClick: () => cancel.start(row) },
              ]
            : []
        }
      />
      {cancel.dialog}
    </div>
  );
}
