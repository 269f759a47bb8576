/*
 * Lists a website's addresses, polls while one of them is still being set up, and opens the
 * dialogs that add another. `customDomainHttpsStep` decides most of what a row shows; where it
 * gives null, the row falls back on the flags `isCustom` and `isVerified`. The panel creates the
 * mutations once and shares them with the rows, so a row starts a removal while its dialog is
 * rendered here, outside the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { NamedItem } from "@/kit/layout/NamedItem";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { websiteBuilderFormsDomainsWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PanelProps } from "../editor/panels";
import { domainsQuery } from "../sites/site-queries";
import { isOpen } from "../sites/open-domains";
import type { SiteDomain } from "../sites/site-records";
import { AddWebAddressModal } from "./AddWebAddressModal";
import { customDomainHttpsStep, type HttpsStep } from "./custom-domain-https";
import { DnsRecords } from "./DnsRecords";
import { useDomainMutations } from "./useDomainMutations";

/**
 * Steps that call for no polling. "removing" isn't among them, so a domain on its way out keeps
 * the list polled.
 */
const SETTLED: readonly (HttpsStep | null)[] = [null, "secure", "failed"];
/**
 * Steps with a text under `https.hints`. For the others, `explanation` gives false and the row
 * shows no paragraph.
 */
const HINTED = ["almostDone", "securing", "checking", "preparing", "waiting"];
/**
 * `Domain` looks up the badge by step, so a step added to `HttpsStep` needs an entry here too.
 */
const STEP_LOOKS = {
  secure: "success",
  failed: "danger",
  removing: "silver",
  almostDone: "pending",
  waiting: "pending",
  preparing: "orin",
  checking: "orin",
  securing: "orin",
} as const;

/** The addresses at which visitors find a website: those of the platform, and the brand's own. */
export function DomainsPanel({ brandId, site }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "webAddress" });
  // One state for both dialogs, so they are never open together.
  const [dialog, setDialog] = useState<"address" | "domain">();
  const mutations = useDomainMutations(brandId, site.id);
  const domains = usePolledQuery(domainsQuery(brandId, site.id), {
    // One unsettled domain is enough: with the steps null, "secure" and "checking", the third
    // keeps the list busy.
    isBusy: (known) => known.domains.some((domain) => !SETTLED.includes(customDomainHttpsStep(domain))),
    every: 10_000,
    limit: 20 * 60_000,
  });
  // Reduced to a bare hostname so that it compares with `domain.hostname`. It counts only for
  // domains whose `isPrimary` the server leaves out.
  const primaryHost = readHostname(site.primaryUrl ?? "");
  const close = () => setDialog(undefined);
  useWalkthrough(websiteBuilderFormsDomainsWalkthrough, { skipIfActive: true });
  return (
    <div data-walkthrough="website-domains-panel" className="tw:flex tw:flex-col tw:gap-4">
      <LoadState
        of={domains}
        loading={<LoadingPanel rows={2} label={t("loading")} />}
        failedTitle={t("loadError")}
        isEmpty={(known) => !known.domains.length}
        empty={<EmptyState iconName="link" title={t("empty.title")} description={t("empty.body")} />}
      >
        {(known) => (
          <ul aria-label={t("title")} className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
            {known.domains.map((domain) => (
              <Domain
                key={domain.id}
                domain={{ ...domain, isPrimary: domain.isPrimary ?? domain.hostname === primaryHost }}
                isOnlyWay={!known.domains.some((other) => other !== domain && isOpen(other))}
                platform={site.platformName}
                mutations={mutations}
              />
            ))}
          </ul>
        )}
      </LoadState>
      <div className={cn("tw:flex tw:flex-wrap tw:gap-2", domains.data?.domains.length === 0 && "tw:justify-center")}>
        <Button variant="tertiary" startIcon={<Icon name="plus" size={16} />} onClick={() => setDialog("address")}>
          {t("add")}
        </Button>
        <Button variant="tertiary" onClick={() => setDialog("domain")}>
          {t("custom.connectTitle")}
        </Button>
      </div>
      <AddWebAddressModal isOpen={dialog === "address"} addAddress={mutations.addAddress} onClose={close} />
      <FormDialog
        isOpen={dialog === "domain"}
        title={t("custom.connectTitle")}
        submitLabel={t("custom.connect")}
        size="sm"
        initialValues={{ hostname: "" }}
        onSubmit={({ hostname }) => mutations.addCustomDomain(readHostname(hostname))}
        onClose={close}
      >
        <p>{t("custom.connectBody")}</p>
        <TextField
          name="hostname"
          aria-label={t("custom.connectTitle")}
          placeholder={t("custom.placeholder")}
          autoCapitalize="none"
          spellCheck={false}
          inputMode="url"
          required
          isFirst
        />
      </FormDialog>
      {mutations.deleteCustomDomain.dialog}
    </div>
  );
}

/** People paste whole addresses. */
const readHostname = (typed: string) => {
  const address = typed.trim().replace(/^(?!https?:\/\/)/i, "https://");
  // Path, port and capitals fall away: "Shop.Example:8080/en" gives "shop.example". What can't be
  // parsed is passed on as typed, only trimmed.
  return URL.canParse(address) ? new URL(address).hostname : typed.trim();
};

interface DomainProps {
  /**
   * A copy made by the panel, with `isPrimary` filled in. As a copy it no longer equals its entry
   * in the list, so `isOnlyWay` is worked out before, on the list's own objects.
   */
  domain: SiteDomain;
  /** Visitors can't open the website anywhere else. */
  isOnlyWay: boolean;
  /**
   * Null leads to a wording of the securing hint that names no platform.
   */
  platform: string | null;
  /**
   * Shared by all rows: a button shows itself as loading only if the pending input is its own
   * domain's id.
   */
  mutations: ReturnType<typeof useDomainMutations>;
}

/**
 * One row with its badges, hint, DNS records and buttons. Each condition below first asks whether
 * there is a step, and reads the flags only if there is none.
 */
function Domain({ domain, isOnlyWay, platform, mutations }: DomainProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "webAddress" });
  const { setPrimary, verifyDomain, deleteCustomDomain } = mutations;
  const { id, hostname, isPrimary, isCustom, isVerified, records } = domain;
  const step = customDomainHttpsStep(domain);
  // With a step, the domain has to be "secure". Without one, only an address that isn't custom
  // qualifies, so a verified custom domain is not offered as primary.
  const canBePrimary = !isPrimary && (step ? step === "secure" : !isCustom);
  // The states in which the user has something to add at the provider, and so sees the records.
  const awaitsRecords = step ? ["waiting", "almostDone", "failed"].includes(step) : isCustom && !isVerified;
  // Wider than `awaitsRecords`: at "checking", "preparing" or "securing" there is nothing to add,
  // yet the user can ask for another check.
  const isUnderWay = step ? !["secure", "removing"].includes(step) : awaitsRecords;
  // At "almostDone" only the routing records are still listed. If there are none, the whole block
  // is left out.
  const shown = step === "almostDone" ? records.filter(({ purpose }) => purpose === "routing") : records;

  function explanation() {
    if (step) return HINTED.includes(step) && t(`https.hints.${step}`);
    // Without a step, a primary domain gets no hint, even if it is custom and not verified.
    if (!isCustom || isPrimary) return undefined;
    if (!isVerified) return t("custom.dnsIntro");
    return platform ? t("custom.securing", { platform }) : t("custom.securingUnnamed");
  }
  const text = explanation();
  return (
    <NamedItem
      as="li"
      aria-label={hostname}
      className="tw:flex tw:flex-col tw:items-start tw:gap-2 tw:py-4 tw:first:pt-0"
    >
      <span className="tw:font-medium tw:wrap-anywhere">{hostname}</span>
      <span className="tw:flex tw:flex-wrap tw:gap-1.5">
        {isPrimary && <Badge variant="silver" text={t("primaryBadge")} />}
        {step ? (
          <Badge variant={STEP_LOOKS[step]} text={t(`https.steps.${step}`)} />
        ) : (
          <StatusBadge
            status={isVerified ? "verified" : "preparing"}
            text={t(isVerified ? "secured" : isCustom ? "custom.waitingDns" : "settingUp")}
          />
        )}
      </span>
      {text && <p className="tw:text-sm tw:text-ink-soft">{text}</p>}
      {awaitsRecords && shown.length > 0 && <DnsRecords records={shown} hasIntro={step === "failed"} />}
      {step && isUnderWay && !isPrimary && (
        <p className="tw:text-sm tw:text-ink-soft">{t("https.primaryAfterSecure")}</p>
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {canBePrimary && (
          <Button
            variant="tertiary"
            size="sm"
            isLoading={setPrimary.pendingInput === id}
            onClick={() => setPrimary.start(id)}
          >
            {t("makePrimary")}
          </Button>
        )}
        {isUnderWay && (
          <Button
            variant="tertiary"
            size="sm"
            isLoading={verifyDomain.pendingInput === id}
            onClick={() => verifyDomain.start(id)}
          >
            {t(step === "failed" ? "https.tryAgain" : "custom.checkAgain")}
          </Button>
        )}
        {isCustom && step !== "removing" && (
          <Button variant="ghost" size="sm" onClick={() => deleteCustomDomain.start({ ...domain, isOnlyWay })}>
            {t("custom.remove")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}
