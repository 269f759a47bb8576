import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { hubPath } from "../hub-ref";
import { PROFILE_TABS } from "./profile-tabs";
import { useActs } from "./useActs";

/** Everything about one artist's booking. */
export function ArtistPage() {
  const { t } = useTranslation("eventManagement");
  const { artist: artistId } = useParams();
  const { eventId, participant, permissions } = useWorkspace();
  const { artists, whenOf, whereOf } = useActs();
  const list = sectionAddress(eventId, "artists");
  const path = `${list}/${artistId}`;
  const artist = artists.rows.find(({ id }) => id === artistId);
  const tabs = PROFILE_TABS.filter(({ isOpenTo }) => isOpenTo?.(permissions) ?? true).map(
    ({ value, label, Content }) => ({
      value,
      label: t(label),
      content: artist && <Content artist={artist} path={path} />,
    }),
  );
  return (
    <DashboardSectionShell
      title={artist?.name ?? participant.singular}
      subtitle={artist && [artist.performanceType, whenOf(artist), whereOf(artist)].filter(Boolean).join(" · ")}
      secondaryActions={[
        artist && { label: t("artists.glance"), to: hubPath(eventId, { kind: "performer", id: artist.id }) },
      ]}
      back={{ to: list, label: participant.plural }}
      tabs={artist && tabs}
      tabsPath={path}
    >
      {!artist && (
        <LoadState of={artists} isEmpty={() => false}>
          {() => <EmptyState iconName="music" title={t("artists.gone")} description={t("artists.goneHint")} />}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}
