/*
 * Shows a brand's designs in two groups, its own and the ready-made ones, each design as a card
 * with a preview and its actions. The page reads the list once and splits it by source; each card
 * then runs its own writes for making the default and for deleting. Both writes send the version
 * the screen has seen, so a change made elsewhere in the meantime comes back as a version conflict
 * with its own message instead of being overwritten.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { LoadState } from "@/kit/status/LoadState";
import { useMessagingPaths } from "../hub/design-editor-slot";
import { EmailPreviewFrame } from "./EmailPreviewFrame";
import { messagingPath, useDesignList, useMessagingSettings } from "../hub/messaging-api";
import type { MessagingDesign } from "../hub/messaging-records";
import { MessagingHubLayout } from "../hub/MessagingHubLayout";

function DesignCard({ brandId, design }: { brandId: string; design: MessagingDesign }) {
  const { id, name, isDefault } = design;
  const { t } = useTranslation("messaging");
  const { basePath } = useMessagingPaths(brandId);
  const settings = useMessagingSettings(brandId).data;
  // The brand's whole messaging path, not just its designs, because a card depends on the settings
  // as well as on the list.
  const refreshes = { path: messagingPath(brandId) };
  // The version sent here is that of the messaging settings, not of the design. That is why the
  // button stays disabled until the settings have loaded.
  const makeDefault = useWrite({
    write: (version: number, attempt) =>
      apiClient.post(messagingPath(brandId, "designs", id, "default"), { version }, attempt),
    refreshes,
    success: t("designs.defaultChanged", { name }),
    failure: { version_conflict: t("designs.defaultConflict") },
  });
  // Here the version is the design's own, sent as a query parameter. The question asked beforehand
  // appears through remove.dialog, which has to stay rendered at the end of the card.
  const remove = useWrite({
    write: (version: number, attempt) =>
      apiClient.delete(messagingPath(brandId, "designs", id), { ...attempt, params: { version } }),
    refreshes,
    confirm: {
      title: t("designs.deleteTitle"),
      message: t("designs.deleteMessage", { name }),
      confirmLabel: t("designs.delete"),
      tone: "danger",
    },
    success: t("designs.deleted"),
    failure: { version_conflict: t("designs.deleteConflict") },
  });
  // Any source other than "brand" counts as ready-made: such a design is offered for copying and
  // has no delete button.
  const isOwn = design.source === "brand";
  // Either write disables the buttons of both, so one card doesn't start a second write while the
  // first is running. The default button sets disabled again after the spread to add its wait for
  // the settings; placed before the spread, that would be lost.
  const button = { size: "sm", fitContent: true, disabled: makeDefault.isPending || remove.isPending } as const;

  return (
    <NamedItem as="li" aria-label={name} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
      <div className="tw:overflow-hidden tw:rounded-card tw:border tw:border-line">
        <EmailPreviewFrame html={design.previewHtml} title={name} height={260} />
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
        {isDefault && <Badge variant="success" text={t("designs.default")} />}
        {!isOwn && <Badge variant="silver" text={t("designs.readyMade")} />}
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button {...button} variant="tertiary" as={Link} to={`${basePath}/designs/${encodeURIComponent(id)}`}>
          {t(isOwn ? "designs.change" : "designs.copy")}
        </Button>
        {!isDefault && (
          <Button
            {...button}
            variant="ghost"
            data-confirms
            disabled={button.disabled || !settings}
            isLoading={makeDefault.isPending}
            onClick={() => settings && makeDefault.start(settings.version)}
          >
            {t("designs.makeDefault")}
          </Button>
        )}
        {isOwn && !isDefault && (
          <Button {...button} variant="ghost" onClick={() => remove.start(design.version)}>
            {t("designs.delete")}
          </Button>
        )}
      </div>
      {remove.dialog}
    </NamedItem>
  );
}

export function MessagingDesignsPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "designs" });
  const { basePath } = useMessagingPaths(brandId);
  // An empty list is not treated as an empty page: isEmpty answers false below, so the brand's own
  // group still appears with its explanation.
  const designs = useDesignList(brandId);
  // Gives null rather than an empty list when no design has the source, also before the data is
  // there. The callers rely on it: one puts a text in its place with ??, the other leaves out its
  // whole card.
  const cards = (source: MessagingDesign["source"]) => {
    const shown = designs.data?.filter((design) => design.source === source) ?? [];
    if (shown.length === 0) return null;
    return (
      <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(280px,100%),1fr))] tw:gap-6">
        {shown.map((design) => (
          <DesignCard key={design.id} brandId={brandId} design={design} />
        ))}
      </ul>
    );
  };
  const starters = cards("starter");
  return (
    <MessagingHubLayout
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        <Button startIcon={<Icon name="plus" />} as={Link} to={`${basePath}/designs/new`}>
          {t("new")}
        </Button>
      }
    >
      <LoadState of={designs} isEmpty={() => false} failedTitle={t("loadFailed")}>
        {() => (
          <>
            <Card title={t("yoursTitle")}>
              {cards("brand") ?? <p className="tw:text-ink-soft">{t("yoursEmpty")}</p>}
            </Card>
            {starters && (
              <Card title={t("startersTitle")} subtitle={t("startersIntro")}>
                {starters}
              </Card>
            )}
          </>
        )}
      </LoadState>
    </MessagingHubLayout>
  );
}
