/*
 * Lists a team's members in a table that can be searched and narrowed to one role, and lets the
 * viewer change a role, remove a member or change a promoter's commission. The role filter and the
 * search text come from `useListAddress`, while the dialogs hang on state of their own: `edited`
 * opens the role form, `promoter` the commission dialog, and `remove` brings its own confirmation.
 * Both writes name the same refresh targets, so the same data is read again after either.
 * `mayEdit` decides which rows offer any of this.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { RefreshTarget } from "@/kernel/cache/refresh";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { shouldHideGrossRevenue } from "@/kernel/roles/event-permissions";
import { Badge } from "@/kit/badges/Badge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { Select } from "@/kit/select/Select";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { labelled } from "@/kit/values/labelled";
import { sentenceList } from "@/kit/values/sentence-list";
import { noted, sentences } from "@/kit/values/sentences";
import { searchFor } from "@/kit/values/typed-search";
import type { CommissionTenant } from "@/promoters/commission-paths";
import { PromoterChangeDialog } from "@/promoters/CommissionChangeDialog";
import { membersPath, teamRoleOptions } from "../team-invitations";
import { RoleName } from "./RoleName";
import { RoleField } from "./RolePicker";
import { countOf, isManager, mayEdit, membersOf, sameAddress, type Member } from "./team-rules";
import { deletePermission, editPermission, membersQuery, type Team } from "../team-service";
import { useTeamTexts } from "./team-texts";

/**
 * What the viewer may hand out. `actsAsOwner` counts twice: it lets the owner role be offered, and
 * it is needed to edit a row whose member is an owner.
 */
interface MemberRules {
  /** The viewer is an owner, or of the platform's staff. */
  actsAsOwner: boolean;
  /**
   * Passed on to `teamRoleOptions`, and also decides whether the question before a removal lists
   * desk links.
   */
  canAssignProducer: boolean;
}

interface MembersTableProps {
  team: Team;
  /**
   * The whole team, before search and filter. Owners and the holders of a role are counted in this
   * list, so a shortened one would make `mayEdit` and `isOnlyOne` answer wrongly.
   */
  members: Member[];
  rules: MemberRules;
  /** Given where promoters earn commission. */
  commissionTenant?: CommissionTenant;
  /** The team's people may hold payment cards, or be paid regularly. */
  hasBank?: boolean;
  /** The addresses that the brand or event gives as its own. */
  contacts?: (string | undefined)[];
}

/**
 * Rows pass two sieves, first the role (`ofRole`) and then the search. The table's `key` holds
 * both values, so a change of either mounts the table anew. The tour role column is left out
 * unless somebody has such a role.
 */
export function MembersTable({ team, members, rules, commissionTenant, hasBank, contacts = [] }: MembersTableProps) {
  const { t, say, roleLabel } = useTeamTexts(team.scope);
  const { t: common } = useTranslation();
  const format = useFormat();
  const isBrand = team.scope === "brand";
  const { filters, setFilters, filterBar } = useListAddress({ filters: { role: "" } }).controls;
  // Holds the member as they were when the row was chosen, so `hintFor` and the comparison in
  // `changeRole` start from that role.
  const [edited, setEdited] = useState<Member>();
  const [promoter, setPromoter] = useState<Member>();

  // The viewer may change their own role, so the event, brand or tour is read again too.
  const refreshes: RefreshTarget = { path: [membersPath(team.scope, team.id), "tours"], [`${team.scope}Id`]: team.id };
  // Asked about the role that a member is about to lose: once its only holder has left it, a
  // filter on that role would show an empty table.
  const isOnlyOne = (member: Member) => countOf(members, member.role) === 1;
  const changeRole = useWrite({
    write: ({ member, role }: { member: Member; role: string }) => editPermission(member.permissionId, role),
    // The filter follows the member so that their row stays in view. If the only curator becomes
    // Stats, the filter is set to Stats, also when none was set before; with a second curator, or
    // the same role saved again, it stays as it is.
    onSuccess: (_, { member, role }) => role !== member.role && isOnlyOne(member) && setFilters({ role }),
    refreshes,
    success: t("roleChanged"),
  });
  // Callers pass `condition && text`, so whatever doesn't apply arrives as false or undefined and
  // is dropped. With nothing left the result is false instead of a sentence with an empty list.
  function toStop(...things: (string | false | undefined)[]) {
    const named = things.filter((thing) => typeof thing === "string");
    return named.length > 0 && t("removeStop", { things: format.and(named) });
  }
  // Puts the question first and the consequences after it. A promoter is only told what becomes of
  // their link, or where they stay; all others get the handover and the list of things to stop.
  // For an event's admin who stays by no other team, that list has sales reports, webhooks and,
  // where producers can be assigned, desk links; cards and form replies drop out.
  function questionFor({ staysBy, ...member }: Member) {
    const isPromoter = member.role === "promoter";
    const role = staysBy && roleLabel(staysBy.role);
    // Without `staysBy` this is false, so somebody who leaves altogether counts as no longer
    // managing and gets the longer list.
    const staysManager = isManager(staysBy?.role);
    // Entries may be undefined or empty and are passed over. The rest are compared regardless of
    // case and outer spaces.
    const isContact = contacts.some((address) => address && sameAddress(address, member.email));
    return sentenceList(
      say("removeQuestion", { ...member, name: member.name || member.email }),
      staysBy && (staysBy.scope === "tour" ? t("staysByTour", { role }) : say("staysByBrand", { role })),
      !isPromoter && t(isBrand && isManager(member.role) ? "removeHandOverWithAccounts" : "removeHandOver"),
      !isPromoter &&
        toStop(
          hasBank && t("removeStopOf.cards"),
          hasBank && t("removeStopOf.recurringPayments"),
          !staysManager && t("removeStopOf.salesReports"),
          !staysManager && isBrand && t("removeStopOf.formReplies"),
          !staysManager && isManager(member.role) && t("removeStopOf.webhooks"),
          !staysBy && rules.canAssignProducer && t("removeStopOf.deskLinks"),
        ),
      !isPromoter && !staysBy && isContact && t(isBrand ? "addressInBrand" : "addressInEvent"),
      isPromoter && (commissionTenant || team.scope === "tour") && !staysBy && t("promoterLinkStays"),
    );
  }
  /** What goes on although the new role no longer allows it. */
  function hintFor(before: string, after: string) {
    // Only a step out of owner or admin counts. From admin to owner nothing is lost, so no hint
    // appears.
    const losesManagement = isManager(before) && !isManager(after);
    // Compares what both roles may see, so it depends on the step and not on the new role alone.
    // An admin who becomes Stats keeps gross revenue, and the hint leaves out sales reports; one
    // who becomes Door Staff loses it, and the hint names them.
    const losesRevenue = !shouldHideGrossRevenue(null, before) && shouldHideGrossRevenue(null, after);
    return sentences(
      losesManagement && t("webhooksStay"),
      toStop(
        losesRevenue && t("removeStopOf.salesReports"),
        losesManagement && isBrand && t("removeStopOf.formReplies"),
      ),
    );
  }
  // Started from the row menu, which `isEditable` guards, so `permissionId` is filled and belongs
  // to a role held on this team. The question is shown by `remove.dialog`, which has to stay in
  // the rendered output.
  const remove = useWrite({
    write: (member: Member) => deletePermission(member.permissionId),
    // Clears the filter only if it is set to the role that has just lost its last holder. With
    // another filter, or none, the table still has its rows.
    onSuccess: (_, member) => filters.role === member.role && isOnlyOne(member) && setFilters({ role: "" }),
    refreshes,
    success: t("permissionDeleted"),
    confirm: (member) => ({
      title: t("removeTeamMemberTitle"),
      message: questionFor(member),
      confirmLabel: t("remove"),
      tone: "danger",
    }),
  });

  // Row clicks and the row menu both ask this, so they agree on who can be changed. It gets all
  // `members`, because the last owner is recognised by counting owners.
  const isEditable = (member: Member) => mayEdit(member, members, rules.actsAsOwner);
  const ofRole = members.filter(({ role }) => !filters.role || role === filters.role);
  const search = filterBar.search.value;
  // The filter's own role is added even when nobody holds it, so that the select can still show
  // it, with a count of 0. The set removes repeats, and `filter(Boolean)` drops the unset filter
  // and the empty role of disabled tour members.
  const roles = [...new Set([...members.map(({ role }) => role), filters.role])].filter(Boolean);
  const options = roles.map((role) => ({ value: role, label: noted(roleLabel(role), countOf(members, role)) }));
  const rolesFor = ({ role }: Member) => {
    // `rules` has no `canAssignOwner`, so it is given here from `actsAsOwner`.
    const offered = teamRoleOptions(common, { ...rules, canAssignOwner: rules.actsAsOwner, currentRole: role });
    // Some roles only the platform gives, such as marketing.
    const isOffered = offered.some(({ value }) => value === role);
    // The missing role is put in front with its label alone. Without it the form would open with
    // no radio checked, although the member has a role.
    return isOffered ? offered : [{ value: role, title: roleLabel(role), description: "" }, ...offered];
  };
  // `toMember` fills `tourRole` on a brand's team only, so elsewhere this is false and the single
  // role column keeps its plain heading.
  const hasTourRoles = members.some(({ tourRole }) => tourRole);

  // The badge tells a tour from everything else. The other wording comes from `say`, since on a
  // brand's team it means the parent brand.
  const roleOf = ({ role, inheritedFrom: from }: Member, label: string) => (
    <span className="tw:inline-flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
      <RoleName value={role} label={label} />
      {from && (
        <OverlayTrigger tooltip={from === "tour" ? t("fromTourTooltip") : say("fromBrandTooltip")}>
          <span className="tw:flex">
            <Badge size="small" variant="silver" text={from === "tour" ? t("fromTour") : say("fromBrand")} />
          </span>
        </OverlayTrigger>
      )}
    </span>
  );

  const columns: DataTableColumn<Member>[] = [
    {
      key: "name",
      title: t("headerMember"),
      width: "minmax(220px, 3fr)",
      // Only a tour's team keeps people without a role, so the note appears there alone.
      render: ({ name, email, imageURL, role }) => (
        <PersonCell
          variant="condensed"
          name={name || t("defaultUserName")}
          email={email}
          imageUrl={imageURL}
          note={!role && t("notOnTeam")}
        />
      ),
    },
    {
      key: "tourRole",
      title: t("headerTourRole"),
      width: "minmax(140px, 1.5fr)",
      isMobileSummary: true,
      // `RoleName` shows nothing for an empty value, so people without a tour role get no line
      // here, while the wide table shows a dash.
      renderMobile: ({ tourRole }) => (
        <RoleName value={tourRole} label={labelled(t("headerTourRole"), roleLabel(tourRole))} />
      ),
      render: ({ tourRole }) => (tourRole ? <RoleName value={tourRole} label={roleLabel(tourRole)} /> : "—"),
    },
    {
      key: "role",
      title: t(hasTourRoles ? "headerBrandRole" : "headerRole"),
      width: "minmax(160px, 2fr)",
      isMobileSummary: true,
      render: (member) => roleOf(member, roleLabel(member.role)),
      // Both roles stand in the mobile summary without column headings, so the brand role is
      // labelled as such once there is a tour role beside it.
      renderMobile: (member) =>
        roleOf(
          member,
          member.tourRole ? labelled(t("headerBrandRole"), roleLabel(member.role)) : roleLabel(member.role),
        ),
    },
  ];

  const isFound = searchFor(search);
  const count = ofRole.length;
  // `count` is taken before the search, so the number doesn't change while somebody types.
  const placeholder = say("searchMembers", { count, role: t(count === 1 ? "memberSingular" : "memberPlural") });
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder }}>
        <Select
          ariaLabel={t("headerRole")}
          placeholder={t("tabAllRoles")}
          isClearable
          options={options}
          value={options.find(({ value }) => value === filters.role) ?? null}
          onChange={(option) => setFilters({ role: option?.value ?? "" })}
        />
      </FilterBar>
      <DataTable
        // Another search or role starts on the first page.
        key={`${filters.role} ${search}`}
        persistPageSize
        persistKey="team-members"
        aria-label={say("members")}
        className={`${team.scope}-team-members-table`}
        variant="embedded"
        columns={columns.filter(({ key }) => hasTourRoles || key !== "tourRole")}
        data={ofRole.filter(({ name, reversedName, email }) => isFound(name, reversedName, email))}
        getRowId={({ id }) => id}
        isPaginationEnabled
        initialPageSize={10}
        pageSizeOptions={[10, 50, 100]}
        emptyViewProps={{ emptyDataTitle: search.trim() ? t("noMembersMatch") : say("noMembers") }}
        isRowClickable={isEditable}
        onRowClick={setEdited}
        rowMenu={(member) =>
          isEditable(member)
            ? [
                commissionTenant &&
                  member.role === "promoter" && {
                    label: common("promoterCommission:drawer.change"),
                    startIcon: "cash-money",
                    onClick: () => setPromoter(member),
                  },
                { label: t("edit"), startIcon: "edit", onClick: () => setEdited(member) },
                { label: t("remove"), startIcon: "basket", variant: "danger", onClick: () => remove.start(member) },
              ]
            : []
        }
      />
      {edited && (
        <FormDialog
          size="lg"
          title={t("editRoleTitle", { name: edited.name || t("defaultUserName") })}
          draftPlace={`member/${edited.id}`}
          initialValues={{ role: edited.role }}
          now={asListed({ ...membersQuery(team), select: (people) => membersOf(team, people) }, edited, ({ role }) => ({
            role,
          }))}
          onSubmit={({ role }) => changeRole({ member: edited, role })}
          onClose={() => setEdited(undefined)}
        >
          {({ values }) => (
            <RoleField
              name="brand-team-role"
              className="user-roles-card"
              label={t("selectAccessLevel")}
              hint={hintFor(edited.role, values.role)}
              roles={rolesFor(edited)}
            />
          )}
        </FormDialog>
      )}
      {promoter && commissionTenant && (
        <PromoterChangeDialog
          tenant={commissionTenant}
          customerId={promoter.id}
          source="team_page"
          onClose={() => setPromoter(undefined)}
        />
      )}
      {remove.dialog}
    </div>
  );
}
