/*
 * Lists the people in a collective and lets those who manage it change a role or remove someone.
 * The row menu starts both actions: editing stores a member's id, which opens the role dialog,
 * while removal goes through the confirmation of `remove`. Both writes address a member through
 * `pathOf` and name the same path to refresh, and the table is drawn from the members query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useAppSelector } from "@/kernel/store/store";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Badge } from "@/kit/badges/Badge";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { collectivePath, displayNameOf, managesCollective, membersQuery } from "./collective";
import type { Collective, CollectiveMember } from "./collective";
import { EditMemberRoleModal, type RoleChange } from "./member-dialogs";

export function CollectiveMembers({ collective }: { collective: Collective }) {
  const { t } = useTranslation("collectives");
  const goOn = useGoOn();
  // Compared with the email of a removed member, to tell whether people have just removed
  // themselves.
  const ownEmail = useAppSelector(({ auth }) => auth.user?.email);
  const members = useQuery({ ...membersQuery(collective.id), staleTime: 0 });
  // Only the id is state. The row is looked up in the current `members.data`, so the dialog is
  // given the member from the list and not a copy made at the click.
  const [editedId, setEditedId] = useState<string>();
  const edited = useOpenRow(members.data, editedId);
  const pathOf = (memberId: string) => `${collectivePath(collective.id)}/members/${memberId}`;
  const refreshes = { path: "collectives" };

  const saveRole = useWrite({
    // `memberId` is taken out for the URL, and the rest of the change is the request body.
    write: ({ memberId, ...body }: RoleChange & { memberId: string }) => apiClient.patch(pathOf(memberId), body),
    refreshes,
    success: t("members.roleUpdated"),
    failure: { 409: t("errors.conflict"), otherwise: t("errors.generic") },
  });
  // Nothing is sent when no row is open or when the chosen role is the one the member already has:
  // saving an administrator as administrator ends here without a request.
  const changeMemberRole = (change: RoleChange) =>
    edited && change.role !== edited.role && saveRole({ memberId: edited.id, ...change });

  const remove = useWrite({
    write: ({ id }: CollectiveMember) => apiClient.delete(pathOf(id)),
    refreshes,
    confirm: (member) => ({
      title: t("members.removeTitle"),
      message: t("members.removeMessage", { name: displayNameOf(member) }),
      confirmLabel: t("members.remove"),
      tone: "danger",
    }),
    // Those who remove themselves are taken to the list of collectives, as this page belongs to a
    // collective they have just left. Removing someone else stays on the page.
    onSuccess: (_, { email }) => email === ownEmail && goOn("/collectives"),
    success: t("members.removed"),
  });

  const isOwner = collective.role === "collective_owner";
  const columns: DataTableColumn<CollectiveMember>[] = [
    {
      key: "name",
      title: t("sales.member"),
      isMobileSummary: true,
      // `displayNameOf` falls back to the email when both names are empty. In that case the second
      // line is dropped, or the cell would show the same address twice.
      render: (row) => (
        <PersonCell
          variant="condensed"
          name={displayNameOf(row)}
          email={displayNameOf(row) === row.email ? null : row.email}
        />
      ),
    },
    { key: "role", title: t("members.roleLabel"), render: (row) => t(`roles.${row.role}.title`) },
    {
      key: "status",
      title: t("statusLabel"),
      // "active" gets the success colour; any other status gets the pending one, whatever its text
      // says.
      render: ({ status }) => (
        <Badge variant={status === "active" ? "success" : "pending"} text={t(`status.${status}`)} />
      ),
    },
  ];
  // Owners' rows can be changed by owners alone: an administrator sees both items there but
  // disabled. An owner can use them on each row, including the owner's own.
  const menuOf = (member: CollectiveMember) => {
    const disabled = member.role === "collective_owner" && !isOwner;
    return [
      { label: t("members.editRoleTitle"), disabled, onClick: () => setEditedId(member.id) },
      { label: t("members.remove"), disabled, variant: "danger" as const, onClick: () => remove.start(member) },
    ];
  };

  return (
    <>
      <LoadState of={members}>
        {(rows) => (
          <DataTable
            aria-label={t("members.title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            rowMenu={managesCollective(collective) ? menuOf : undefined}
          />
        )}
      </LoadState>
      {edited && (
        <EditMemberRoleModal
          member={edited}
          canGrantOwner={isOwner}
          onSubmit={changeMemberRole}
          onClose={() => setEditedId(undefined)}
        />
      )}
      {remove.dialog}
    </>
  );
}
