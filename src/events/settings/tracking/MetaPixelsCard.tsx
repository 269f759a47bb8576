import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { MetaPixel } from "@/kernel/brands/brand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { AddButton } from "../cards/AddButton";
import { Item, ItemList, Note } from "../cards/ItemList";
import { refreshOf, saveEvent } from "../event-save";

interface PixelDraft {
  id?: string;
  pixelId: string;
  accessToken: string;
}

/** An empty token is left out, which keeps the stored one. */
const toSent = ({ id, pixelId, accessToken }: Partial<PixelDraft>) => ({
  id,
  pixelId,
  platform: "facebook",
  accessToken: accessToken?.trim() || undefined,
});

export function MetaPixelsCard({ brandPixels }: { brandPixels: MetaPixel[] }) {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const pixels = event.pixels ?? [];
  const [editing, setEditing] = useState<Partial<MetaPixel>>();

  const saveWith = (pixel: ReturnType<typeof toSent> & { _delete?: true }) =>
    saveEvent(event, { pixels: [...pixels.filter(({ id }) => id !== pixel.id).map(toSent), pixel] });
  const save = useWrite({
    write: (draft: PixelDraft) => saveWith(toSent(draft)),
    refreshes: refreshOf(event),
    success: t("ticketAdvancedOptions.metaPixelSaved"),
  });
  const remove = useWrite({
    write: (pixel: MetaPixel) => saveWith({ ...toSent(pixel), _delete: true }),
    refreshes: refreshOf(event),
    success: t("networkPixels.deleteSuccess"),
    confirm: {
      title: t("ticketAdvancedOptions.removeMetaPixelTitle"),
      message: t("networkPixels.removeConfirmBody"),
      confirmLabel: t("networkPixels.removeConfirm"),
      tone: "danger",
    },
  });

  const checkId = (typed: string) =>
    (!/^\d+$/.test(typed) && t("ticketAdvancedOptions.invalidPixelId")) ||
    (brandPixels.some(({ pixelId }) => pixelId === typed) && t("networkPixels.alreadySetUpForBrand")) ||
    (pixels.some(({ id, pixelId }) => pixelId === typed && id !== editing?.id) && t("networkPixels.alreadyImported"));

  return (
    <CollapsibleCard
      title={t("eventSettings.metaPixels")}
      icon="target"
      closed
      data-walkthrough="event-settings-meta-pixels"
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <Note>{t("ticketAdvancedOptions.metaHint")}</Note>
        {brandPixels.length > 0 && (
          <Note>
            {t("eventTrackingPixels.brandPixelsNote")} {brandPixels.map(({ pixelId }) => pixelId).join(", ")}
          </Note>
        )}
        {pixels.length > 0 && (
          <ItemList aria-label={t("eventSettings.metaPixels")}>
            {pixels.map((pixel) => (
              <Item
                key={pixel.id}
                title={pixel.pixelId}
                detail={t(`ticketAdvancedOptions.${pixel.hasAccessToken ? "withAccessToken" : "noAccessToken"}`)}
              >
                <RowMenu
                  name={pixel.pixelId}
                  actions={[
                    { label: t("common:edit"), onClick: () => setEditing(pixel) },
                    { label: t("networkPixels.removeConfirm"), variant: "danger", onClick: () => remove.start(pixel) },
                  ]}
                />
              </Item>
            ))}
          </ItemList>
        )}
        <AddButton onClick={() => setEditing({})}>{t("ticketAdvancedOptions.addMetaPixel")}</AddButton>
      </div>
      {editing && (
        <FormDialog<PixelDraft>
          title={t(editing.id ? "ticketAdvancedOptions.editMetaPixel" : "ticketAdvancedOptions.addMetaPixel")}
          initialValues={{ id: editing.id, pixelId: editing.pixelId ?? "", accessToken: "" }}
          draftName={false}
          onSubmit={save}
          onClose={() => setEditing(undefined)}
        >
          <TextField
            name="pixelId"
            label={t("ticketAdvancedOptions.columnPixelId")}
            inputMode="numeric"
            clean={(typed) => typed.trim()}
            check={checkId}
            required
            isFirst
          />
          <TextField
            name="accessToken"
            type="password"
            autoComplete="new-password"
            label={t("ticketAdvancedOptions.columnAccessToken")}
            hint={t(
              `ticketAdvancedOptions.${editing.hasAccessToken ? "accessTokenSavedPlaceholder" : "accessTokenHint"}`,
            )}
          />
        </FormDialog>
      )}
      {remove.dialog}
    </CollapsibleCard>
  );
}
