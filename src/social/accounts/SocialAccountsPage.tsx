/*
 * Lists the brand's social accounts in a table and starts what can be done with them: connecting,
 * reconnecting, refreshing, disconnecting and changing settings. Refresh and disconnect are writes
 * that name the list's path as what to read again. Connecting leaves for the network's consent
 * page, and the outcome arrives as a parameter when the user returns. Dialogs hang on local state:
 * a flag for connecting, an account id for settings.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import {
  accountsPath,
  platformKey,
  TOKEN_HEALTH_LABEL_KEYS,
  TOKEN_HEALTH_TONES,
  tokenHealthNeedsReconnect,
  useSocialAccounts,
  type SocialAccount,
} from "./social-accounts";
import { SocialLayout } from "../frame/SocialLayout";
import { SocialAccountsService } from "./account-service";
import { AccountScopeBadge } from "./AccountScopeBadge";
import { AccountSettingsDialog } from "./AccountSettingsDialog";
import { ConnectAccountModal } from "./ConnectAccountModal";

/**
 * Taken from the service's own parameter, so the two can't drift apart. It is either the id of a
 * known account, to renew its sign-in, or a mode and scope for a new one.
 */
type ConnectRequest = Parameters<typeof SocialAccountsService.connectAddress>[1];

const nameOf = ({ displayName, username }: SocialAccount) => displayName || `@${username}`;

/**
 * The hooks here run whether or not the accounts have loaded; LoadState decides what the table
 * area shows.
 */
export function SocialAccountsPage() {
  const { t } = useTranslation("socialAccounts");
  const brandId = useOpenBrand().id;
  const accounts = useSocialAccounts(brandId);
  const columns = useAccountColumns();
  const [isConnecting, setConnecting] = useState(false);
  // Holds the id and not the account, so that the open dialog gets the row of the latest list
  // after a refetch.
  const [settingsOf, setSettingsOf] = useState<number>();
  // Undefined while no settings are open, and also when the id is no longer in the list, in which
  // case the dialog goes away.
  const inSettings = accounts.data?.find(({ id }) => id === settingsOf);

  // Both writes change what the list shows, so they share the path that useSocialAccounts' data
  // belongs to.
  const refreshes = { path: accountsPath(brandId) };
  // Needs no confirmation, unlike disconnecting. The attempt that useWrite hands over goes on to
  // the service with the request.
  const refresh = useWrite({
    write: ({ id }: SocialAccount, attempt) => SocialAccountsService.refresh(brandId, id, attempt),
    refreshes,
    success: t("toasts.syncStarted"),
    failure: t("toasts.syncFailed"),
  });
  // Has a confirm step, so start puts up the question first; its dialog has to be rendered, which
  // happens below the table.
  const disconnect = useWrite({
    write: ({ id }: SocialAccount, attempt) => SocialAccountsService.disconnect(brandId, id, attempt),
    refreshes,
    success: t("toasts.disconnected"),
    failure: t("toasts.disconnectFailed"),
    // The title names the account by its username, or by its display name where it has none. The
    // message adds that the history is kept.
    confirm: ({ username, displayName }) => ({
      title: t("disconnect.title", { username: username || displayName }),
      message: `${t("disconnect.body")}\n\n${t("disconnect.historyKept")}`,
      confirmLabel: t("actions.disconnect"),
      tone: "danger",
    }),
  });
  // Both ways of connecting go through leave: the modal passes a mode and scope, the row menu an
  // account id. The address is asked for at that moment, since it depends on the request.
  const consent = useOutsideConsent({
    address: (request: ConnectRequest) => SocialAccountsService.connectAddress(brandId, request),
    failure: t("toasts.connectFailed"),
    returns: ["social_account"],
    // Only "connected" counts as success. A refusal by the user gets a warning, and whatever else
    // comes back is reported as an error, so an unknown result isn't mistaken for a connection.
    onReturn({ social_account: result }) {
      if (result === "connected") showToast(t("toasts.connected"), "success");
      else if (result === "declined") showToast(t("toasts.declined"), "warning");
      else showToast(t("toasts.connectRefused"), "error");
    },
  });

  return (
    <SocialLayout
      section="accounts"
      subtitle={t("subtitle")}
      actions={
        <Button
          data-confirms
          startIcon={<Icon name="plus" />}
          isLoading={consent.isLeaving}
          onClick={() => setConnecting(true)}
        >
          {t("actions.connect")}
        </Button>
      }
    >
      <LoadState
        of={accounts}
        failedTitle={t("errors.loadFailedTitle")}
        empty={<EmptyState iconName="link" title={t("empty.title")} description={t("empty.body")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => String(id)}
            onRowClick={({ id }) => setSettingsOf(id)}
            rowMenu={(account) => [
              { label: t("actions.settings"), onClick: () => setSettingsOf(account.id) },
              tokenHealthNeedsReconnect(account.tokenHealth)
                ? { label: t("actions.reconnect"), onClick: () => consent.leave({ accountId: account.id }) }
                : { label: t("actions.refresh"), onClick: () => refresh.start(account) },
              account.tokenHealth === "expiring_soon" && {
                label: t("actions.reconnect"),
                // An account whose sign-in runs out soon can be renewed ahead of time. An expired
                // or broken one gets its reconnect entry from the condition above, in place of
                // refresh.
                onClick: () => consent.leave({ accountId: account.id }),
              },
              account.status !== "disconnected" && {
                label: t("actions.disconnect"),
                variant: "danger",
                // A disconnected account stays in the list, so the entry has to be hidden for it
                // here.
                onClick: () => disconnect.start(account),
              },
            ]}
          />
        )}
      </LoadState>
      {disconnect.dialog}
      {isConnecting && (
        <ConnectAccountModal brandId={brandId} onConnect={consent.leave} onClose={() => setConnecting(false)} />
      )}
      {inSettings && (
        <AccountSettingsDialog brandId={brandId} account={inSettings} onClose={() => setSettingsOf(undefined)} />
      )}
    </SocialLayout>
  );
}

/**
 * A hook and not a constant, because titles and cells need translations and the user's formats.
 */
function useAccountColumns(): DataTableColumn<SocialAccount>[] {
  const { t } = useTranslation("socialAccounts");
  const { t: social } = useTranslation("social");
  const format = useFormat();
  return [
    {
      key: "displayName",
      title: t("columns.account"),
      width: "minmax(220px, 2fr)",
      sortable: true,
      value: nameOf,
      render: (account) => (
        <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
          <InlineAvatar name={nameOf(account)} imageUrl={account.profilePictureUrl} size={32} ariaHidden />
          <span className="tw:min-w-0">
            <span className="tw:block tw:truncate tw:font-medium tw:text-ink">{nameOf(account)}</span>
            <span className="tw:block tw:truncate tw:text-sm tw:text-ink-soft">
              {[account.username && `@${account.username}`, social(platformKey(account.platform))]
                .filter(Boolean)
                .join(" · ")}
            </span>
          </span>
        </span>
      ),
    },
    {
      key: "scopeType",
      title: t("columns.represents"),
      width: "minmax(170px, 1.5fr)",
      disableRowExpand: true,
      // The badge does something of its own when pressed: for a series it opens the list of
      // editions, while a press on the row opens the settings.
      render: (account) => <AccountScopeBadge account={account} />,
    },
    {
      key: "tokenHealth",
      title: t("columns.health"),
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      // Tone and wording are looked up by the same health value, so a new value needs an entry in
      // both tables.
      render: ({ tokenHealth }) => (
        <Badge size="small" variant={TOKEN_HEALTH_TONES[tokenHealth]} text={t(TOKEN_HEALTH_LABEL_KEYS[tokenHealth])} />
      ),
    },
    {
      key: "followersCount",
      title: t("columns.followers"),
      align: "right",
      sortable: true,
      render: ({ followersCount }) => format.number(followersCount),
    },
    {
      key: "lastSyncedAt",
      title: t("columns.updated"),
      render: ({ lastSyncedAt }) => format.relative(lastSyncedAt, t("notUpdatedYet")),
    },
  ];
}
