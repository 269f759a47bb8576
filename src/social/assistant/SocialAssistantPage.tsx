/*
 * Frames the assistant's section and divides it into what is pending, what is decided and how the
 * jobs run. It loads the summary and the accounts once and creates the decisions, then passes them
 * to the tabs that need them. The dialogs of those decisions are rendered beside the tabs, so they
 * don't depend on which tab or card is in view. If access to the assistant is refused, an
 * explanation takes the place of all tabs.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { isSocialResponderRole } from "@/kernel/roles/social-sections";
import { EmptyState } from "@/kit/status/EmptyState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { socialAssistantWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { assistantSummaryQuery } from "./assistant-queries";
import { isAssistantAccessError } from "./assistant-suggestion";
import { useSocialAccounts } from "../accounts/social-accounts";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialAccess } from "../frame/useSocialAccess";
import { DoneTab } from "./DoneTab";
import { ReadyTab } from "./ReadyTab";
import { SettingsTab } from "./SettingsTab";
import { useDecisions } from "./useDecisions";

export function SocialAssistantPage() {
  const { t } = useTranslation("socialAssistant");
  const brandId = useOpenBrand().id;
  // Brand admins and staff may change the settings, while running checks depends on the responder
  // role.
  const { isBrandAdmin, isKsStaff, socialRole } = useSocialAccess();
  const summary = useQuery(assistantSummaryQuery(brandId));
  const accounts = useSocialAccounts(brandId);
  const decisions = useDecisions(brandId);
  // Only an access error closes the page. After another failure of the summary the tabs remain
  // usable, just without its figures.
  const isUnavailable = summary.isError && isAssistantAccessError(summary.error);
  // Waits for the summary, so that the tour doesn't start on the page that explains missing
  // access. Like the other hooks it stands before the early return.
  useWalkthrough(socialAssistantWalkthrough, { enabled: summary.isSuccess });

  // Shared by both returns, so the heading stays the same. The const assertion keeps the section a
  // literal type instead of a plain string.
  const frame = { section: "assistant", title: t("title"), subtitle: t("subtitle") } as const;
  if (isUnavailable)
    return (
      <SocialLayout {...frame}>
        <EmptyState title={t("unavailable.title")} description={t("unavailable.body")} />
      </SocialLayout>
    );
  // Zero also while the summary is loading, and zero is written as a label without a number.
  const pending = summary.data?.pending ?? 0;
  // The tabs always get a list. Whether it is really known is told to ReadyTab separately, by data
  // first: accounts that were loaded once count as ready even if a later refresh fails.
  const known = accounts.data ?? [];
  return (
    <SocialLayout {...frame} walkthroughId="social-assistant-intro">
      <PageTabs
        label={t("tabs.aria")}
        parameter="tab"
        walkthroughId="social-assistant-tabs"
        tabs={[
          {
            value: "ready",
            label: pending ? t("tabs.readyWithCount", { count: pending }) : t("tabs.ready"),
            content: (
              <ReadyTab
                brandId={brandId}
                accounts={known}
                accountsState={accounts.data ? "ready" : accounts.isError ? "error" : "loading"}
                onRetryAccounts={accounts.refetch}
                summary={summary.data}
                canRunChecks={isSocialResponderRole(socialRole, isKsStaff)}
                decisions={decisions}
              />
            ),
          },
          {
            value: "done",
            label: t("tabs.done"),
            content: <DoneTab brandId={brandId} accounts={known} decisions={decisions} />,
          },
          {
            value: "settings",
            label: t("tabs.settings"),
            walkthroughId: "social-assistant-settings",
            content: <SettingsTab brandId={brandId} canEdit={isBrandAdmin || isKsStaff} />,
          },
        ]}
      />
      {decisions.dialogs}
    </SocialLayout>
  );
}
