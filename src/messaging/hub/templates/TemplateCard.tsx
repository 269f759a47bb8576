/*
 * Shows a message template as a card in a grid, with a preview, badges and the actions that fit
 * it. The template's source, channel and `uploaded` flag decide which actions make sense, and the
 * handlers that the parent passes decide which of those are offered. The card keeps no state:
 * being busy or disabled comes from the parent, and each click goes straight to a handler.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { EmailPreviewFrame } from "../../designer/EmailPreviewFrame";
import type { MessagingTemplate } from "../messaging-records";
import { CATEGORIES } from "./template-rules";

interface TemplateCardProps {
  template: MessagingTemplate;
  busy?: boolean;
  disabled?: boolean;
  /**
   * Leaving out a handler hides its action, so a parent narrows the card by what it passes.
   * Passing one isn't enough by itself: `onDelete`, for instance, shows only for the brand's own
   * SMS templates.
   */
  onUse?: () => void;
  onEdit?: () => void;
  onDuplicate?: () => void;
  onSwitch?: () => void;
  onDelete?: () => void;
  onOpenUploaded?: () => void;
}

/**
 * The cards render as `li`, so they belong inside this list.
 */
export const TemplateGrid = ({ children }: { children: ReactNode }) => (
  <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(230px,1fr))] tw:gap-4">{children}</ul>
);

/**
 * A busy card is disabled unless the parent says otherwise, as the default applies only when
 * `disabled` is undefined. With `disabled` alone a card is blocked without showing the loading
 * state on its button. `on` gathers the handlers.
 */
export function TemplateCard({ template, busy, disabled = busy, ...on }: TemplateCardProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "templates" });
  const { name, channel, uploaded, enabled, event, category } = template;
  const isOwn = template.source === "brand";
  // Follows the same split as `TemplateEditorPage`, which shows starter and uploaded templates
  // without a form.
  const isEditable = isOwn && !uploaded;
  // An unknown category would make i18next return the key itself as text. It becomes false here,
  // which React renders as nothing.
  const categoryLabel = CATEGORIES.includes(category) && t(`categories.${category}`);
  // Entries that don't apply stay in the array as falsy values, so its length says nothing and the
  // menu is drawn only if `some(Boolean)` finds an action. With all handlers given, the brand's
  // own email design gets duplicate and the switch, its own SMS gets duplicate and delete, and a
  // starter SMS gets no menu.
  const more = [
    uploaded && on.onOpenUploaded && { label: t("changeUploaded"), onClick: on.onOpenUploaded, disabled },
    !isOwn && channel === "email" && on.onEdit && { label: t("view"), onClick: on.onEdit, disabled },
    isEditable && on.onDuplicate && { label: t("duplicate"), onClick: on.onDuplicate, disabled },
    isOwn &&
      channel === "email" &&
      on.onSwitch && { label: t(enabled ? "switchOff" : "switchOn"), onClick: on.onSwitch, disabled },
    isOwn &&
      channel === "sms" &&
      on.onDelete && { label: t("delete"), onClick: on.onDelete, disabled, variant: "danger" as const },
  ];
  // A template that is switched off loses its "use" button but keeps its menu, through which the
  // brand's own email template can be switched on again.
  return (
    <NamedItem
      as="li"
      aria-label={name}
      className="tw:flex tw:min-w-0 tw:flex-col tw:overflow-hidden tw:rounded-card tw:border tw:border-line tw:bg-surface"
    >
      {channel === "sms" ? (
        <div className="tw:h-40 tw:overflow-hidden tw:bg-canvas tw:p-4">
          <p className="tw:line-clamp-5 tw:rounded-card tw:rounded-bl-none tw:bg-accent-soft tw:px-3 tw:py-2 tw:text-sm tw:wrap-anywhere">
            {template.smsBody}
          </p>
        </div>
      ) : (
        <EmailPreviewFrame html={template.previewHtml} src={template.previewUrl} title={name} height={160} />
      )}
      <div className="tw:flex tw:grow tw:flex-col tw:gap-1.5 tw:border-t tw:border-line tw:p-3">
        <div className="tw:flex tw:flex-wrap tw:gap-1.5">
          <Badge variant={isOwn ? "orin" : "silver"} text={t(uploaded ? "uploaded" : isOwn ? "yours" : "starter")} />
          {!enabled && <Badge variant="pending" text={t("switchedOffBadge")} />}
          {event && <Badge variant="silver" wrapText text={t("forEvent", { event: event.name })} />}
        </div>
        <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{name}</h3>
        <p className="tw:grow tw:text-sm tw:text-ink-soft">
          {uploaded ? t("uploadedNote") : template.description || categoryLabel}
        </p>
        <div className="tw:mt-1 tw:flex tw:items-center tw:gap-2">
          {on.onUse && enabled && (
            <Button data-confirms variant="tertiary" size="sm" disabled={disabled} isLoading={busy} onClick={on.onUse}>
              {t("use")}
            </Button>
          )}
          {isEditable && on.onEdit && (
            <Button variant="ghost" size="sm" disabled={disabled} onClick={on.onEdit}>
              {t("edit")}
            </Button>
          )}
          <span className="tw:ml-auto">{more.some(Boolean) && <RowMenu name={name} actions={more} />}</span>
        </div>
      </div>
    </NamedItem>
  );
}
