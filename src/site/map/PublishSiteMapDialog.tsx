/*
 * Asks for confirmation before the site map is published, updated or taken down, and lists the
 * places that are marked public. Whether the map is published already decides the title, the
 * wording of the main button and whether taking it down is offered. Both actions run through one
 * helper that reports success and closes the dialog.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { notifySuccess } from "@/kernel/store/notices";
import { useSiteMapWrites, type SiteMapData } from "../site-map";
import { SiteMapIconBadge } from "../SiteMapIconBadge";

interface PublishSiteMapDialogProps {
  eventId: string;
  data: SiteMapData;
  onClose: () => void;
}

/** Shows attendees the map with its public places, or takes it from them. */
export function PublishSiteMapDialog({ eventId, data: { map, items }, onClose }: PublishSiteMapDialogProps) {
  const { t } = useTranslation("eventSiteMap");
  const { publish, takeDown } = useSiteMapWrites(eventId);
  const shown = items.filter(({ isPublic }) => isPublic);
  // With no public place the main button is disabled and the text says so. Taking down a published
  // map remains possible, as it doesn't depend on this count.
  const count = shown.length;
  // Either write blocks both buttons, so publishing and taking down can't be started over each
  // other from this dialog. Cancel stays usable meanwhile.
  const isBusy = publish.isPending || takeDown.isPending;

  // Takes the write and its success text, as the two actions differ in nothing else here. The
  // notice and the closing happen after the write has resolved; on failure the empty handler ends
  // the promise quietly and the dialog stays open for another try.
  const carryOut = (write: typeof publish, news: string) =>
    void write(map).then(
      () => {
        notifySuccess(news);
        onClose();
      },
      () => {},
    );

  return (
    <BaseModal
      isOpen
      size="md"
      title={t(map.isPublished ? "publish.updateTitle" : "publish.title")}
      onClose={onClose}
      actions={
        <>
          {map.isPublished && (
            <Button
              variant="secondary"
              className="tw:mr-auto"
              data-confirms
              disabled={isBusy}
              onClick={() => carryOut(takeDown, t("publish.takenDown"))}
            >
              {t("publish.takeDown")}
            </Button>
          )}
          <Button variant="tertiary" onClick={onClose}>
            {t("common.cancel")}
          </Button>
          <Button
            data-confirms
            disabled={!count || isBusy}
            isLoading={publish.isPending}
            onClick={() => carryOut(publish, t("publish.done"))}
          >
            {t(map.isPublished ? "publish.update" : "publish.confirm", { count })}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p>{count ? t("publish.body", { count }) : t("publish.nothingPublic")}</p>
        {count > 0 && (
          <ul className="tw:flex tw:max-h-[260px] tw:flex-col tw:gap-2 tw:overflow-y-auto">
            {shown.map(({ id, name, icon, colour }) => (
              <li key={id} className="tw:flex tw:items-center tw:gap-2">
                <SiteMapIconBadge icon={icon} colour={colour} size={18} />
                <span className="tw:min-w-0 tw:wrap-anywhere">{name}</span>
              </li>
            ))}
          </ul>
        )}
        <p className="tw:text-ink-soft">{t("publish.private")}</p>
      </div>
    </BaseModal>
  );
}
