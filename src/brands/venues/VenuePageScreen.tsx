/*
 * Puts together the screen on which a brand edits one venue page: texts, questions, team and
 * history. The id from the route feeds the content query, whose result feeds the mutations. Both
 * section groups receive the same content and page objects, so a write begun in one also disables
 * controls in the other, and the dialog belonging to those writes is drawn once, at the end.
 */
import { useQuery } from "@tanstack/react-query";
import { ExternalLink } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { appConfig } from "@/kernel/config";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { venuePageDetailWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useVenuePageMutations } from "./useVenuePageMutations";
import { venuePageQuery } from "./venue-page";
import { VenuePageHistory } from "./VenuePageHistory";
import { VenueSectionGroup } from "./VenueSectionGroup";
import { VenueTeamSection } from "./VenueTeamSection";

export function VenuePageScreen() {
  const { t } = useTranslation("venuePages", { keyPrefix: "detail" });
  const brand = useOpenBrand();
  // Encoded once, here, because the sections below put the id into paths as it stands: a/b becomes
  // a%2Fb and stays one segment. Encoding it again further down would escape the percent sign.
  const venueId = encodeURIComponent(useParams().venueId ?? "");
  const content = useQuery(venuePageQuery(venueId));
  const page = useVenuePageMutations(venueId, content.data);
  useWalkthrough(venuePageDetailWalkthrough, { enabled: !!content.data });

  // The key remounts everything inside the shell when the route moves to another venue, so an open
  // editor or history doesn't carry over. The hooks above sit outside that key and follow the new
  // id through their arguments.
  return (
    <DashboardSectionShell
      key={venueId}
      width="focused"
      title={t("title")}
      badge={content.data?.name && <span className="tw:text-lg tw:text-ink-soft">{content.data.name}</span>}
      subtitle={t("intro")}
      back={{ to: `/brand/${brand.id}/venues`, label: t("back") }}
      actions={
        <Button
          as="a"
          variant="tertiary"
          href={`${appConfig.API_CONSUMER}/venue/${venueId}`}
          target="_blank"
          rel="noreferrer"
          endIcon={<ExternalLink size={16} />}
        >
          {t("view")}
        </Button>
      }
    >
      <VenueSectionGroup kind="text" {...{ venueId, content, page }} />
      <VenueSectionGroup kind="question" {...{ venueId, content, page }} />
      <VenueTeamSection venueId={venueId} />
      <VenuePageHistory venueId={venueId} />
      {page.dialog}
    </DashboardSectionShell>
  );
}
