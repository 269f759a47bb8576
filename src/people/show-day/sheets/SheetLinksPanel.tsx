/*
 * Lists the links that are still active, each with whose sheet it opens, its day, its expiry and
 * its number of views. Links arrive from the parent, while names are put together here from the
 * day's options and the full list of artists. Turning a link off is left to the parent through
 * onRevoke.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { artists as artistList } from "@/artists/artists";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { useShowDayLabels } from "../useShowDayLabels";
import type { DaySheetLink, DaySheetOptions } from "./day-sheet-links";

interface SheetLinksPanelProps {
  links: UseQueryResult<DaySheetLink[]>;
  options: DaySheetOptions | undefined;
  /**
   * Disables the button of every row while one link is being turned off.
   */
  isRevoking: boolean;
  /** Left out for who may not turn links off. */
  onRevoke?: (link: DaySheetLink) => void;
}

/** The links to day sheets that work. */
export function SheetLinksPanel({ links, options, isRevoking, onRevoke }: SheetLinksPanelProps) {
  const { t, dayLabel, departmentName } = useShowDayLabels();
  // The options have only those who play on the chosen day.
  const artists = useCollection(artistList);
  // Empty while the links load, which is why the empty text sits inside LoadState and isn't
  // decided here.
  const active = links.data?.filter(({ isActive }) => isActive) ?? [];

  // Departments come first because their name goes through departmentName. Acts are looked up
  // among all artists and stages in the options. Whatever isn't found, such as a stage before the
  // options have loaded, is called by its kind.
  function nameOf({ scopeKind, scopeId }: DaySheetLink): string {
    const isMeant = ({ id }: { id: string }) => id === scopeId;
    const department = scopeKind === "department" && options?.departments.find(isMeant);
    if (department) return departmentName(department);
    // The empty department list is reached when the lookup above found nothing, and it leads on to
    // the kind's label.
    const named = { department: [], performer: artists.rows, stage: options?.stages }[scopeKind];
    return named?.find(isMeant)?.name ?? t(`sheet.kinds.${scopeKind}`);
  }

  // The list waits for the artists too, or acts would first appear under their kind. Until then
  // LoadState is given the artists' query with its data removed, so that it has the links' type
  // but shows the artists' loading or error.
  return (
    <Card icon="link" title={t("share.linksTitle")} subtitle={t("share.linksSubtitle")} className="tw:print:hidden">
      <LoadState
        of={artists.data ? links : { ...artists, data: undefined }}
        isEmpty={() => !active.length}
        empty={<p className="tw:text-ink-soft">{t("share.noLinks")}</p>}
      >
        {() => (
          <RecordList>
            {active.map((link) => (
              <RecordRow
                key={link.id}
                title={`${nameOf(link)} · ${dayLabel(link.dayDate)}`}
                notes={[
                  t("share.expiresOn", { date: dayLabel(link.expiresAt.slice(0, 10)) }),
                  t("share.views", { count: link.viewCount }),
                ]}
              >
                {onRevoke && (
                  <Button
                    size="sm"
                    variant="tertiary"
                    data-confirms
                    disabled={isRevoking}
                    onClick={() => onRevoke(link)}
                  >
                    {t("share.revoke")}
                  </Button>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
    </Card>
  );
}
