/*
 * Draws what usePersonalisedWelcome returns, as a slim status line while the welcome is missing or
 * held back, and otherwise as the full card. The card holds no copy of the welcome: choosing
 * another type or dismissing goes through the hook's mutations, whose answers replace the cached
 * welcome that arrives here as data. Its own state is limited to whether the type picker and the
 * confirmation are open.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { hasAgentAccess } from "@/assistant/agent-access";
import { openAssistantWithPrompt } from "@/assistant/open-assistant";
import { notifyError } from "@/kernel/store/notices";
import { useAppSelector } from "@/kernel/store/store";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Badge } from "@/kit/badges/Badge";
import { Button } from "@/kit/actions/Button";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import type { PersonalisedWelcome } from "./personalised-welcome";
import type { usePersonalisedWelcome } from "./usePersonalisedWelcome";

/**
 * Derived from the hook, so the card's props follow whatever the hook returns. The import is for
 * types only, because the hook's module loads this one lazily and a real import would tie the two
 * in a circle.
 */
type Welcoming = ReturnType<typeof usePersonalisedWelcome>;

export function PersonalisedWelcomeCard({ data: welcome, isHeldBack, open, choosing, dismissing }: Welcoming) {
  const { t } = useTranslation("personalisedWelcome");
  const hasAssistant = useAppSelector((state) => hasAgentAccess(state.auth.user));
  const pickerId = useId();
  // Only the button toggles this. Choosing a type leaves the picker open, and the select then
  // shows the type that the server's answer carries.
  const [isPicking, setIsPicking] = useState(false);
  const [isConfirming, setIsConfirming] = useState(false);

  // Being held back takes precedence over being ready: the line then offers a button, and open
  // releases the card. Without data the status is undefined, which shows the pending text. The
  // return has to stay below the hooks, as React needs them called in the same order when the card
  // changes form.
  if (isHeldBack || !welcome) return <WelcomeToCome isReady={welcome?.status === "ready"} onOpen={open} />;

  // Undefined when there is no company. Whenever it is falsy, both the note on what the welcome is
  // based on and the assistant's prompt use their generic texts.
  const name = welcome.company?.name;
  // The raw value is also the default text, so a type that has no translation yet appears under
  // the name the server sent instead of a translation key.
  const types = welcome.organisationTypes.map((value) => ({ value, label: t(`types.${value}`, value) }));
  // The hook's mutations deal with success only, so failures are reported from here. The cached
  // welcome isn't touched by a failure, and the card goes on showing what it had.
  const onError = () => notifyError(t("updateFailed"));

  // The lang attribute goes on the headline and message because the server writes them in the
  // welcome's language, while the labels come from the translations. A source without a title is
  // shown by its host. The button for correcting the type appears only when there are types to
  // choose from, and a cleared selection is ignored because the mutation needs a value. The
  // dismiss button merely opens the confirmation, which is what runs the mutation.
  return (
    <SurfaceCard
      as="section"
      aria-label={t("panelTitle")}
      data-walkthrough={dashboardHomeWalkthrough.anchors.personalisedWelcome}
      className="tw:relative tw:flex tw:flex-col tw:gap-4 tw:border-accent-line tw:bg-linear-to-br tw:from-accent-soft tw:to-surface tw:to-60%"
    >
      <div className="tw:pr-8">
        <p className="tw:flex tw:items-center tw:gap-1.5 tw:text-xs tw:font-semibold tw:text-accent">
          <Icon name="sparkle" size={14} />
          {t("panelTitle")}
        </p>
        <div lang={welcome.language ?? undefined}>
          <h2 className="tw:mt-1 tw:text-xl tw:font-semibold tw:tracking-tight">{welcome.headline}</h2>
          <p className="tw:mt-1 tw:max-w-[80ch] tw:text-ink-soft">{welcome.message}</p>
        </div>
      </div>
      <Button
        variant="transparent"
        size="icon-compact"
        aria-label={t("dismiss")}
        startIcon={<Icon name="cross" />}
        onClick={() => setIsConfirming(true)}
        className="tw:absolute tw:top-3 tw:right-3"
      />
      <Standout company={welcome.company} />
      <ol className="tw:grid tw:grid-cols-[repeat(auto-fit,minmax(min(100%,230px),1fr))] tw:gap-2.5 tw:empty:hidden">
        {welcome.steps.map(({ key, icon, path }) => (
          <li key={key}>
            <Link
              to={path}
              title={t("opensPage")}
              className="tw:flex tw:h-full tw:gap-3 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-3 tw:transition-colors tw:hover:border-accent"
            >
              <Icon name={icon} size={18} className="tw:mt-px tw:text-accent" />
              <span>
                <span className="tw:block tw:font-medium">{t(`steps.${key}.title`)}</span>
                <span className="tw:text-sm tw:text-ink-soft">{t(`steps.${key}.description`)}</span>
              </span>
            </Link>
          </li>
        ))}
      </ol>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1 tw:text-xs tw:text-ink-faint">
        {name ? t("basedOn", { name }) : t("basedOnGeneric")}
        {welcome.sources.map(({ url, title }) => (
          <a key={url} href={url} target="_blank" rel="noreferrer" className="tw:underline">
            {title || new URL(url).host}
          </a>
        ))}
        {types.length > 0 && (
          <button
            type="button"
            aria-expanded={isPicking}
            onClick={() => setIsPicking(!isPicking)}
            className="tw:mr-auto tw:font-medium tw:text-accent tw:hover:underline"
          >
            {t("notQuiteRight")}
          </button>
        )}
        {hasAssistant && (
          <Button
            variant="tertiary"
            size="sm"
            startIcon={<AssistantMark size={16} />}
            onClick={() => openAssistantWithPrompt(name ? t("orinPrompt", { name }) : t("orinPromptGeneric"))}
          >
            {t("askOrin")}
          </Button>
        )}
      </div>
      {isPicking && (
        <FormControl label={t("pickerLabel")} htmlFor={pickerId} hint={t("pickerHelp")} className="tw:max-w-xs">
          <Select
            id={pickerId}
            options={types}
            placeholder={t("pickerPlaceholder")}
            isLoading={choosing.isPending}
            value={types.find(({ value }) => value === welcome.organisationType)}
            onChange={(type) => type && choosing.mutate(type.value, { onError })}
          />
        </FormControl>
      )}
      <ConfirmModal
        isOpen={isConfirming}
        title={t("dismissConfirmTitle")}
        confirmLabel={t("dismissConfirmAction")}
        cancelLabel={t("cancel")}
        isLoading={dismissing.isPending}
        onConfirm={() => dismissing.mutate(undefined, { onError })}
        onClose={() => setIsConfirming(false)}
      >
        {t("dismissConfirmBody")}
      </ConfirmModal>
    </SurfaceCard>
  );
}

/** Keeps its height when the welcome is ready. */
function WelcomeToCome({ isReady, onOpen }: { isReady: boolean; onOpen: () => void }) {
  const { t } = useTranslation("personalisedWelcome");
  // Both texts lie in the same grid cell. Once ready, the pending text turns invisible but stays
  // in the layout, so it still counts towards the cell's size, and the minimum height leaves room
  // for the button. An output element is a live region, which lets screen readers announce the
  // change.
  return (
    <SurfaceCard as="output" className="tw:flex tw:items-center tw:gap-3 tw:text-ink-soft">
      <AssistantMark isActive={!isReady} />
      <span className="tw:grid tw:min-h-8 tw:grow tw:items-center tw:*:[grid-area:1/1]">
        <span className={isReady ? "tw:invisible" : undefined}>{t("pending")}</span>
        {isReady && (
          <span className="tw:flex tw:items-center tw:justify-between tw:gap-3">
            {t("ready")}
            <Button variant="tertiary" size="sm" onClick={onOpen}>
              {t("open")}
            </Button>
          </span>
        )}
      </span>
    </SurfaceCard>
  );
}

function Standout({ company }: Pick<PersonalisedWelcome, "company">) {
  const { t } = useTranslation("personalisedWelcome");
  // A missing company makes both conditions true and returns here, so the code below can read
  // company without further checks. Either a standout or a single achievement is enough to go on.
  if (!company?.standout && !company?.achievements.length) return null;
  // A company with achievements but no standout leaves the paragraph empty, and its empty variant
  // then hides it so that no gap remains above the badges.
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-1.5">
      <h3 className="tw:w-full tw:text-sm tw:font-semibold">{t("standoutTitle")}</h3>
      <p className="tw:w-full tw:text-sm tw:text-ink-soft tw:empty:hidden">{company.standout}</p>
      {company.achievements.map((achievement) => (
        <Badge key={achievement} wrapText variant="tertiary" iconName="check" text={achievement} />
      ))}
    </div>
  );
}
