/*
 * Holds the portal's shared ways of showing trouble and totals. `PortalLoadState` sorts an error
 * with `refusalOf`, then either replaces the content with the error state or puts a retry notice
 * above what is already loaded. `TotalsStrip` formats a set of figures in their own currency, and
 * `CapitalCurrencySummary` adds a caption to it.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { CAPITAL_PORTAL_PATH } from "@/kernel/roles/capital-portal-access";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { EmptyState } from "@/kit/status/EmptyState";
import { Callout } from "@/kit/status/Callout";
import { LoadState, type LoadStateProps } from "@/kit/status/LoadState";
import { figuresOf } from "../agreement-display";
import { formatDecimal } from "../capital-records";
import { refusalOf, type CurrencySummary, type Refusal } from "./portal-service";

export function CapitalPortalErrorState({ refusal, onRetry }: { refusal?: Refusal; onRetry?: () => unknown }) {
  const { t } = useTranslation("capitalPortal");
  // No refusal means an ordinary load failure. The kind also builds the translation keys, as in
  // `errors.notFoundTitle` and `errors.notFoundBody`, so a new kind of refusal needs both texts.
  const kind = refusal ?? "load";
  // `notEntitled` has no entry, so that refusal is shown without a button.
  const actions: Partial<Record<typeof kind, ReactNode>> = {
    notFound: (
      <Button variant="tertiary" as={Link} to={CAPITAL_PORTAL_PATH}>
        {t("errors.notFoundAction")}
      </Button>
    ),
    load: (
      <Button variant="tertiary" onClick={() => void onRetry?.()}>
        {t("tryAgain")}
      </Button>
    ),
  };
  return (
    <EmptyState
      role="alert"
      iconName="warning"
      title={t(`errors.${kind}Title`)}
      description={t(`errors.${kind}Body`)}
      actions={actions[kind]}
    />
  );
}

/** Stands beside what is still shown. */
export function RetryNotice({ onRetry, children }: { onRetry: () => void; children: string }) {
  const { t } = useTranslation("capitalPortal");
  return (
    <Callout role="alert" iconName="warning">
      <p>{children}</p>
      <Button variant="tertiary" size="xs" fitContent onClick={onRetry}>
        {t("tryAgain")}
      </Button>
    </Callout>
  );
}

/** `LoadState` in the portal's words. A refusal also takes away what was shown before it, and a failure says so above. */
export function PortalLoadState<Data>(props: LoadStateProps<Data>) {
  const { t } = useTranslation("capitalPortal");
  const { data, isError, error, refetch } = props.of;
  const refusal = refusalOf(error);
  // Three cases meet here. A 500 with data at hand passes on, and the old content stays under a
  // notice. A 500 with no data gives the error state with a retry. A 403 or 404 gives the error
  // state even if data is still cached.
  if (isError && (refusal || data === undefined))
    return <CapitalPortalErrorState refusal={refusal} onRetry={refetch} />;
  return (
    <>
      {isError && <RetryNotice onRetry={() => void refetch()}>{t("errors.loadTitle")}</RetryNotice>}
      <LoadState {...props} />
    </>
  );
}

/**
 * The type of `totals` is borrowed from `figuresOf`, so whatever that accepts fits here,
 * agreements and currency summaries alike. The figures keep the order `figuresOf` gives them.
 */
export function TotalsStrip({ totals, caption }: { totals: Parameters<typeof figuresOf>[0]; caption?: ReactNode }) {
  const { t } = useTranslation("capitalPortal");
  const items = figuresOf(totals).map(([key, decimal]) => ({
    key,
    label: t(`metric.${key}`),
    value: formatDecimal(decimal, totals.currency),
  }));
  return <StatStrip items={items} caption={caption} ariaLabel={totals.currency} />;
}

/**
 * i18next picks the plural form from `count`, the total; `active` is only filled into the text.
 */
export function CapitalCurrencySummary({ summary }: { summary: CurrencySummary }) {
  const { t } = useTranslation("capitalPortal");
  const agreements = t("summary.agreements", { count: summary.agreementCount, active: summary.activeCount });
  return <TotalsStrip totals={summary} caption={`${summary.currency} · ${agreements}`} />;
}
