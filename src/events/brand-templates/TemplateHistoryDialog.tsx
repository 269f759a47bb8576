/*
 * Lists what has happened to one template in a drawer, with the reason, the person and the time of
 * each entry. The entries appear in the order in which the query returns them. An action without a
 * translation shows its raw name, and an entry without an actor shows just its time.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Drawer } from "@/kit/dialogs/Drawer";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { historyQuery, type SharedTemplate } from "./brand-templates";

interface Props {
  brandId: string;
  template: SharedTemplate;
  /**
   * The drawer is always open while this is mounted, so the parent closes it by no longer
   * rendering it.
   */
  onClose: () => void;
}

export function TemplateHistoryDialog({ brandId, template, onClose }: Props) {
  const { t } = useTranslation("eventTemplates", { keyPrefix: "history" });
  const format = useFormat();
  // Loads when the drawer mounts, so the list page does not fetch a history for every row.
  const history = useQuery(historyQuery(brandId, template.id));
  return (
    <Drawer open title={t("title", { title: template.title })} onClose={onClose}>
      <LoadState of={history} empty={<EmptyState title={t("empty")} />}>
        {(entries) => (
          <ol className="tw:divide-y tw:divide-line">
            {entries.map(({ id, action, actorName, reason, createdAt }) => (
              <li key={id} className="tw:py-3 tw:first:pt-0">
                <p className="tw:font-medium">{t(`actions.${action}`, { defaultValue: action })}</p>
                {reason && <p className="tw:whitespace-pre-line">{reason}</p>}
                <p className="tw:text-sm tw:text-ink-soft">
                  {[actorName, format.moment(createdAt)].filter(Boolean).join(" · ")}
                </p>
              </li>
            ))}
          </ol>
        )}
      </LoadState>
    </Drawer>
  );
}
