/*
 * Wraps a page of figures with a choice of account and period, and passes both to the page through
 * a render function. The query string is the only store: the choice is read from it on each
 * render, and the controls write back to it through `show`. Accounts without the insights
 * capability are filtered out before loading or empty states are decided, so a brand whose
 * accounts all lack it gets the empty message.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useSearchParams } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { readPositiveIdParam } from "../frame/focused-item";
import { INSIGHT_DAYS } from "./insights-records";
import { filterAccountsByCapabilities, useSocialAccounts, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";

const PERIODS = [7, INSIGHT_DAYS, 90];

interface InsightsFrameProps<All extends boolean> {
  brandId: string;
  /** Offers all accounts together, and starts with them. */
  allowAll?: All;
  hasPeriods?: boolean;
  /** Said where no account has figures. */
  noAccounts: { title: string; description: string };
  /**
   * The account can be null only where `allowAll` is true; elsewhere the type spares the page a
   * null check.
   */
  children: (account: SocialAccount | (All extends true ? null : never), days: number) => ReactNode;
}

/** Chooses the account, and the days up to today, that a page's figures are about. The address keeps both. */
export function InsightsFrame<All extends boolean = false>(props: InsightsFrameProps<All>) {
  const { brandId, allowAll, hasPeriods = true, noAccounts, children } = props;
  const { t } = useTranslation("socialAnalytics");
  const [address, setAddress] = useSearchParams();
  const accounts = useSocialAccounts(brandId);
  const mayConnect = useMay("brand.social.accounts");
  // Matched as text against the offered periods, so "90" gives 90, while "14", "090" or a missing
  // value give the default.
  const days = PERIODS.find((period) => String(period) === address.get("days")) ?? INSIGHT_DAYS;

  // Starts from the present choice and overrides just the part that changed. Defaults aren't
  // written: with account 12 and 90 days, choosing all accounts leaves `days=90`, and then
  // choosing the default period leaves an empty query string. Other parameters in the address are
  // dropped.
  function show(choice: { account_id?: number | null; days?: number }) {
    const next = { account_id: readPositiveIdParam(address, "account_id"), days, ...choice };
    const kept = [
      next.account_id && ["account_id", next.account_id],
      next.days !== INSIGHT_DAYS && ["days", next.days],
    ];
    // Replacing the history entry keeps the back button from stepping through each earlier choice,
    // and the scroll position stays where it was.
    setAddress(
      kept.flatMap((each) => (each ? [each.map(String) as [string, string]] : [])),
      { replace: true, preventScrollReset: true },
    );
  }

  const connect = mayConnect && (
    <Button as={Link} to={`/brand/${brandId}/social/accounts`}>
      {t("accountSelector.connect")}
    </Button>
  );
  return (
    <LoadState
      of={{ ...accounts, data: accounts.data && filterAccountsByCapabilities(accounts.data, ["insights"]) }}
      failedTitle={t("accountSelector.loadFailed")}
      empty={<EmptyState iconName="link" {...noAccounts} actions={connect} />}
    >
      {(measured) => {
        const asked = readPositiveIdParam(address, "account_id");
        // An id that isn't among the measured accounts falls back to all accounts, or to the first
        // one where `allowAll` is off. The assertion on the first account relies on LoadState
        // showing `empty` for an empty list.
        const account = measured.find(({ id }) => id === asked) ?? (allowAll ? null : measured[0]!);
        return (
          <>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
              <SocialAccountSelector
                className="tw:w-full tw:sm:w-80"
                accounts={measured}
                allowAll={allowAll}
                value={account?.id ?? null}
                onChange={(account_id) => show({ account_id })}
              />
              {hasPeriods && (
                <TabsGroup
                  aria-label={t("range.label")}
                  selectedValue={days}
                  onChange={(period) => show({ days: period })}
                  tabs={PERIODS.map((period) => ({ value: period, label: t("range.lastDays", { count: period }) }))}
                />
              )}
            </div>
            {children(account as Parameters<typeof children>[0], days)}
          </>
        );
      }}
    </LoadState>
  );
}
