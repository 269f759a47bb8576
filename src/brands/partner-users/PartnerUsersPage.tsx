/*
 * Shows the partner platform's users as cards, page by page, each with a button that gives or
 * takes the curator role. `usePagedList` supplies the rows, the filter bar and the paging, and the
 * page only lays them out. Each card has a write of its own, so one card's pending state leaves
 * the others alone. The card keeps no copy of the role: after a write the list is refreshed by its
 * path, and that brings the badge and the button up to date.
 */
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useWrite } from "@/kernel/form/useWrite";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { ServerPagination } from "@/kit/table/ServerPagination";
import { isCurator, toggleCurator, USERS_PATH, usersQuery, type PlatformCustomer } from "./partner-users";

function PartnerUserCard({ user }: { user: PlatformCustomer }) {
  const { t } = useTranslation(["common", "brands"]);
  // Falls back to the email if both names are empty. The result also labels the card and appears
  // in the success message.
  const name = `${user.firstName} ${user.lastName}`.trim() || user.email;
  const toggle = useWrite({
    write: toggleCurator,
    refreshes: { path: USERS_PATH },
    // The text is chosen by the user as they were before the write: someone who was a curator then
    // has just lost the role. Judging by the refreshed user would turn the message round.
    success: (_answer, before) => t(`brands:partnerUsers.${isCurator(before) ? "removed" : "granted"}`, { name }),
  });
  // Pairs of an icon and a text, of which the empty ones are left out below. The icon's name is
  // the React key too, so no icon may be used twice.
  const facts = [
    ["user", user.username],
    ["email-templates", user.email],
    ["location-pin", user.region],
    ["notes", user.shortBio],
  ] as const;

  // The card is an `li` and has to sit inside a list, as it does on the page. The avatar is hidden
  // from screen readers because the name stands next to it as text.
  return (
    <SurfaceCard as="li" aria-label={name} className="tw:flex tw:flex-wrap tw:items-start tw:gap-3">
      <InlineAvatar name={name} imageUrl={asset(user.image)} size={44} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:grow tw:basis-48 tw:flex-col tw:gap-1">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <h2 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{name}</h2>
          {isCurator(user) && <Badge size="small" variant="success" text={t("teamInvitationRoles.curator.title")} />}
        </div>
        {facts
          .filter(([, fact]) => fact)
          .map(([icon, fact]) => (
            <p key={icon} className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
              <Icon name={icon} size={14} className="tw:shrink-0" />
              {fact}
            </p>
          ))}
      </div>
      <Button variant="tertiary" data-confirms isLoading={toggle.isPending} onClick={() => toggle.start(user)}>
        {t(isCurator(user) ? "removeCuratorPermission" : "grantCuratorPermission")}
      </Button>
    </SurfaceCard>
  );
}

/** The curators of the partner's platform, and a search for more. */
export function PartnerUsersPage() {
  const { t } = useTranslation(["common", "brands"]);
  const users = usePagedList(usersQuery);
  // An empty list can mean two things: a search that found nobody, or, with nothing entered, a
  // platform without curators. Only the second case gets a description as well.
  const empty = users.isNarrowed
    ? { title: t("noMatchForSearch") }
    : { title: t("brands:partnerUsers.noCurators"), description: t("fillSearchField") };
  // While `isLoading` holds, rows that are on screen stay there. `aria-busy` both dims them and
  // tells assistive technology that the list is changing. The pagination stands outside
  // `LoadState`, so it is rendered whatever state the list is in.
  return (
    <DashboardSectionShell title={t("users")} subtitle={t("searchUsersHint")} width="focused">
      <FilterBar {...users.filterBar} />
      <LoadState of={users} empty={<EmptyState iconName="users" {...empty} />}>
        {(rows) => (
          <ul aria-busy={users.table.isLoading} className="tw:flex tw:flex-col tw:gap-3 tw:aria-busy:opacity-60">
            {rows.map((user) => (
              <PartnerUserCard key={user.id} user={user} />
            ))}
          </ul>
        )}
      </LoadState>
      <ServerPagination of={users.table.serverMode} sizes={users.table.pageSizeOptions} />
    </DashboardSectionShell>
  );
}
