/*
 * Greets a returning brand and offers a dialog of highlights, a walkthrough and, for users with
 * agent access, the assistant. A single askOrin callback serves both the banner and the dialog,
 * and where it is undefined neither draws its own button for it. Dismissing passes the brand's id
 * to a mutation; the banner keeps no dismissed state itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { hasAgentAccess } from "@/assistant/agent-access";
import { openAssistantWithPrompt } from "@/assistant/open-assistant";
import { useAppSelector } from "@/kernel/store/store";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { startWalkthrough } from "@/kit/walkthrough/active-walkthrough";
import { welcomeBackWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useDismissWelcomeBack, type ReturningBrand } from "./welcome-back";
import { WelcomeBackHighlightsDialog } from "./WelcomeBackHighlightsDialog";

const { anchors } = welcomeBackWalkthrough;

export function WelcomeBackBanner({ brand }: { brand: ReturningBrand }) {
  const { t } = useTranslation("welcomeBack");
  const format = useFormat();
  const hasAssistant = useAppSelector((state) => hasAgentAccess(state.auth.user));
  const dismissal = useDismissWelcomeBack();
  const [isOpen, setIsOpen] = useState(false);

  const since = format.venueDay(brand.last_event_created_at, { month: "long", year: "numeric", fallback: "" });
  // Picks the wording by whether there is a date to tell: "subtitle" is used with one,
  // "subtitleNoDate" without. Each key passed in therefore needs both variants in the
  // translations.
  const told = (key: string) => t(since ? key : `${key}NoDate`, { brand: brand.brand_name, since });
  // The prompt is put together at the click, with the same choice between dated and undated
  // wording as the subtitle.
  const askOrin = hasAssistant ? () => openAssistantWithPrompt(told("orinPrompt")) : undefined;

  // The walkthrough is started at the user's own request, so skipIfSeen is turned off. The dialog
  // is a child of the callout, so it goes away with the banner when that is no longer drawn.
  return (
    <Callout
      role="status"
      iconName="star-active"
      data-walkthrough={anchors.banner}
      dismissLabel={t("dismiss")}
      onDismiss={() => dismissal.mutate(brand.brand_id)}
    >
      <p>
        <strong className="tw:font-semibold">{t("title", { brand: brand.brand_name })}</strong> {told("subtitle")}
      </p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button size="sm" data-walkthrough={anchors.whatsNew} onClick={() => setIsOpen(true)}>
          {t("seeWhatsNew")}
        </Button>
        <Button
          size="sm"
          variant="tertiary"
          onClick={() => startWalkthrough(welcomeBackWalkthrough, { skipIfSeen: false })}
        >
          {t("showMeAround")}
        </Button>
        {askOrin && (
          <Button size="sm" variant="tertiary" data-walkthrough={anchors.askOrin} onClick={askOrin}>
            {t("askOrin")}
          </Button>
        )}
      </div>
      <WelcomeBackHighlightsDialog
        brandId={brand.brand_id}
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        onAskOrin={askOrin}
      />
    </Callout>
  );
}
