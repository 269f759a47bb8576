/*
 * Shows the groups of friends found by one analysis as a paged grid of cards, and one group's
 * members in a dialog. `GroupGrid` holds the page and the id of the opened group; a card only
 * reports that it was clicked. Card and dialog both draw on the members that came with the group,
 * so opening one asks the server for nothing more. They also share `useGroupName`, which keeps a
 * group's name the same in both.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { Pagination } from "@/kit/table/Pagination";
import { fanName } from "../fans/fan-name";
import { friendGroupsQuery, type FriendGroup } from "./friend-groups";
import { closenessOf, hubOf } from "./fan-graph";

/**
 * How many avatars a card shows before the rest become a number.
 */
const SHOWN_MEMBERS = 8;

/**
 * Returns a function rather than a name, because the translation needs a hook while the group is
 * only passed in afterwards.
 */
function useGroupName() {
  const { t } = useTranslation("socialGraph", { keyPrefix: "groups" });
  // `||` and not `??`, so an empty label is replaced by the default as well.
  return ({ id, label }: FriendGroup) => label || t("defaultLabel", { id });
}

/** The fans who belong together, in cards. */
export function GroupGrid({ brandId, analysisId }: { brandId: string; analysisId: string }) {
  const { t } = useTranslation("socialGraph");
  const groups = usePagedList(friendGroupsQuery(brandId, analysisId), { pageSize: 12 });
  const { data, serverMode } = groups.table;
  const { page, pageSize, total, onPageChange } = serverMode;
  // Only the id is kept. The group itself is looked up through `useOpenRow` with the current rows,
  // so the dialog doesn't hold a copy of its own.
  const [openedId, setOpenedId] = useState<number>();
  const opened = useOpenRow(data, openedId);
  return (
    <LoadState
      of={groups}
      failedTitle={t("loadFailed")}
      loading={
        <Card title={t("loading")} aria-busy>
          <LoadingPanel rows={3} />
        </Card>
      }
      isEmpty={() => groups.isEmpty}
      empty={<EmptyState iconName="users" title={t("groups.empty")} />}
    >
      {() => (
        <>
          <ul className="tw:grid tw:gap-3 tw:md:grid-cols-2 tw:xl:grid-cols-3">
            {data.map((group) => (
              <li key={group.id} className="tw:min-w-0">
                <GroupCard group={group} onOpen={() => setOpenedId(group.id)} />
              </li>
            ))}
          </ul>
          {total > pageSize && (
            <Pagination current={page} total={Math.ceil(total / pageSize)} onChange={onPageChange} />
          )}
          {opened && <GroupMembersDialog group={opened} onClose={() => setOpenedId(undefined)} />}
        </>
      )}
    </LoadState>
  );
}

/**
 * The closeness appears twice, as a number and as a bar. Where it isn't known the number is
 * formatted from null, while the bar needs a value and stands at 0.
 */
function GroupCard({ group, onOpen }: { group: FriendGroup; onOpen: () => void }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "groups" });
  // A second translator, because the fallback name for a fan lies under `members` and not under
  // `groups`.
  const { t: members } = useTranslation("socialGraph", { keyPrefix: "members" });
  const format = useFormat();
  const name = useGroupName()(group);
  const { size, avgStrength } = group;
  const shown = group.members.slice(0, SHOWN_MEMBERS);
  // Counted from the group's size and not from the members at hand, which may be fewer. A size of
  // 30 with 10 members sent shows 8 avatars and 22 more; a size of 5 with all 5 sent leaves 0, and
  // the number is dropped.
  const hidden = size - shown.length;
  return (
    <Card
      title={name}
      subtitle={t("members", { count: size, formatted: format.number(size) })}
      className="tw:h-full"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <div className="tw:flex tw:flex-col tw:gap-1.5">
        <span className="tw:flex tw:justify-between tw:text-sm">
          <span className="tw:text-ink-soft">{t("closeness")}</span>
          <span className="tw:tabular-nums">{format.percent(closenessOf(group))}</span>
        </span>
        <ProgressBar
          size="thin"
          value={(avgStrength ?? 0) * 100}
          minVisibleValue={2}
          hasDotAtZero={false}
          ariaLabel={t("closeness")}
        />
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2">
        <span className="tw:flex tw:items-center tw:pl-1.5">
          {shown.map(({ socialUserId, username, name: own, profilePictureUrl }) => (
            <InlineAvatar
              key={socialUserId}
              size={28}
              name={username || own || members("fanFallback")}
              imageUrl={profilePictureUrl}
              className="tw:-ml-1.5 tw:ring-2 tw:ring-surface"
            />
          ))}
          {hidden > 0 && (
            <span className="tw:ml-2 tw:text-sm tw:text-ink-soft">
              {t("moreMembers", { count: hidden, formatted: format.number(hidden) })}
            </span>
          )}
        </span>
        <Button
          variant="tertiary"
          size="sm"
          className="tw:ml-auto"
          aria-label={t("viewMembersAria", { name, count: size, formatted: format.number(size) })}
          onClick={onOpen}
        >
          {t("viewMembers")}
        </Button>
      </div>
    </Card>
  );
}

/**
 * Lists the members in the order they came. The subtitle states the group's size, which is a
 * number of its own and isn't counted from this list.
 */
function GroupMembersDialog({ group, onClose }: { group: FriendGroup; onClose: () => void }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "members" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const { members, size } = group;
  // Also the label of the scrolling list, which can take the focus and so needs a name to be
  // announced by.
  const groupName = t("title", { name: useGroupName()(group) });
  // One of the very objects in `members`, which is why the rows can compare with `===`; a copy
  // would never match. Undefined where no centrality is known, and then no row gets the badge.
  // Where several share the highest value, only the first of them does.
  const hub = hubOf(members);
  return (
    <BaseModal
      isOpen
      size="md"
      title={groupName}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {common("close")}
        </Button>
      }
    >
      <p className="tw:mb-3 tw:text-sm tw:text-ink-soft">
        {t("subtitle", { count: size, formatted: format.number(size) })}
      </p>
      {!members.length && <EmptyState title={t("empty")} />}
      <ul
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- what scrolls must be reached by the keyboard
        tabIndex={0}
        aria-label={groupName}
        className="tw:max-h-[420px] tw:divide-y tw:divide-line tw:overflow-y-auto"
      >
        {members.map((member) => {
          const name = fanName(member, t("fanFallback"));
          // Stays falsy without a username. The row shows it beneath the name only if it differs,
          // so a fan whose name already is the handle isn't named twice.
          const handle = member.username && `@${member.username}`;
          return (
            <li key={member.socialUserId} className="tw:flex tw:items-center tw:gap-3 tw:py-2.5">
              <InlineAvatar size={36} name={name} imageUrl={member.profilePictureUrl} ariaHidden />
              <span className="tw:min-w-0 tw:grow">
                <span className="tw:block tw:truncate tw:font-medium">{name}</span>
                {handle && handle !== name && (
                  <span className="tw:block tw:truncate tw:text-sm tw:text-ink-soft">{handle}</span>
                )}
              </span>
              <span className="tw:flex tw:flex-wrap tw:justify-end tw:gap-1">
                {member === hub && <Badge size="small" variant="orin" text={t("mostConnected")} />}
                {member.customerId !== null && <Badge size="small" variant="success" text={t("ticketBuyer")} />}
              </span>
            </li>
          );
        })}
      </ul>
    </BaseModal>
  );
}
