/*
 * Lists what happened to one artist's booking, either all of it or only one module's part. The
 * entries come from useArtistActivity and are narrowed here by the chosen module, so the count,
 * the list and the text for an empty list all follow the same choice.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { ActivityList } from "@/workspace/ActivityList";
import { EM_MODULES, type EmModule } from "@/workspace/modules";
import type { ArtistBooking } from "../artists";
import { moduleOfEntry, useArtistActivity } from "./useArtistActivity";

interface ArtistActivityLogProps {
  artist: ArtistBooking;
  /** Keeps to one part of the work, and offers no other. */
  module?: EmModule;
}

export function ArtistActivityLog({ artist, module }: ArtistActivityLogProps) {
  const { t } = useTranslation("eventManagement");
  // The module prop is only the starting value. A caller that gives a mounted log another module
  // has to give it another key too, or the old filter stays.
  const [chosen, setChosen] = useState<EmModule | "all">(module ?? "all");
  const all = useArtistActivity(artist.id);
  const entries = chosen === "all" ? all : all.filter((entry) => moduleOfEntry(entry) === chosen);
  // The tabs are shown only when no module was given, so a fixed module cannot be switched away
  // from.
  const tabs = [
    { value: "all" as const, label: t("artists.activity.all") },
    ...EM_MODULES.map((value) => ({ value, label: t(`modules.${value}`) })),
  ];
  return (
    <Card
      title={t("artists.tabs.activityLog")}
      subtitle={entries.length ? t("artists.activity.count", { count: entries.length }) : t("artists.activity.none")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {!module && (
        <TabsGroup
          name="artist-activity-module"
          aria-label={t("artists.activity.filter")}
          tabs={tabs}
          selectedValue={chosen}
          onChange={setChosen}
        />
      )}
      {entries.length ? (
        <ActivityList entries={entries} />
      ) : (
        <p className="tw:text-ink-soft">
          {chosen === "all" ? t("artists.activity.noneFor", { name: artist.name }) : t("artists.activity.noneInModule")}
        </p>
      )}
    </Card>
  );
}
