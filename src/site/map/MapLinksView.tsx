/*
 * Lists the links by which outsiders see the site map, and lets those who can edit make, renew and
 * stop them. A new link is made in `LinkForm`, which hands its path up through `onMade`; the view
 * then shows that path in a notice above the table. Renewing and stopping start from a row's menu,
 * and the dialog for stopping is rendered at the end of the card.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { fromFieldTime } from "@/kernel/format/dates";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DateField, MultiSelectField, RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import { ShareLinkMadeNotice } from "@/workspace/ShareLinkMadeNotice";
import type { SiteMapData } from "../site-map";
import { AUDIENCES, sitePlanQueries, useSiteMapActions, type SiteMapLink } from "./site-plan";

interface MapLinksViewProps {
  eventId: string;
  data: SiteMapData;
  canEdit: boolean;
}

/** The maps that people outside the team see by a link. */
export function MapLinksView({ eventId, data, canEdit }: MapLinksViewProps) {
  const { t } = useTranslation("eventSitePlan");
  const links = useQuery(sitePlanQueries(eventId).links);
  const { renewLink, stopLink } = useSiteMapActions(eventId);
  const column = useColumn<SiteMapLink>();
  // The form is mounted only while this is true, so each opening starts with empty fields and a
  // fresh `today`.
  const [isMaking, setMaking] = useState(false);
  // The path of the link made last in this view. It lives in memory alone: the next link replaces
  // it, and it is gone once the view is left.
  const [made, setMade] = useState<string | null>(null);
  // False for people who can't edit, which React renders as nothing. The one button serves two
  // places: the card's header when there are links, and the empty state when there are none, so
  // the two don't show at once.
  const make = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setMaking(true)}>
      {t("links.make")}
    </Button>
  );

  return (
    <Card
      title={t("links.title")}
      subtitle={t("walkthrough.links.body")}
      rightAction={!!links.data?.length && make}
      data-walkthrough={sitePlanWalkthrough.anchors.links}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {made && <ShareLinkMadeNotice kind="site-map" path={made} />}
        <LoadState
          of={links}
          isEmpty={(all) => !all.length}
          empty={<EmptyState iconName="link" title={t("links.empty")} actions={make} />}
        >
          {(all) => (
            <DataTable
              aria-label={t("links.title")}
              data={all}
              getRowId={({ id }) => id}
              columns={[
                {
                  key: "name",
                  title: t("links.name"),
                  sortable: true,
                  width: "minmax(220px, 3fr)",
                  render: ({ name, audience }) => (
                    <NotedCell notes={[t(`audiences.${audience}.name`)]}>
                      <span className="tw:font-medium tw:text-ink">{name}</span>
                    </NotedCell>
                  ),
                },
                column.moment("expiresAt", t("links.until")),
                column.count("viewCount", t("links.opened")),
                {
                  key: "state",
                  title: t("links.state"),
                  isMobileSummary: true,
                  // The state is the server's word for the link, and the row menu goes by the same
                  // word.
                  render: ({ state }) => <StatusBadge status={state} texts="eventSitePlan:links.states" />,
                },
              ]}
              rowMenu={(link) => [
                canEdit &&
                  link.state !== "stopped" && { label: t("links.renew"), onClick: () => renewLink.start(link) },
                canEdit &&
                  link.state === "active" && {
                    label: t("links.stop"),
                    variant: "danger",
                    // Just an active link can be stopped, whereas renewing is offered in any state
                    // but "stopped", and so for a link that has run out as well. `stopLink.dialog`
                    // below belongs to this call and has to stay rendered for it.
                    onClick: () => stopLink.start(link),
                  },
              ]}
            />
          )}
        </LoadState>
      </div>
      {stopLink.dialog}
      {isMaking && <LinkForm eventId={eventId} data={data} onMade={setMade} onClose={() => setMaking(false)} />}
    </Card>
  );
}

interface LinkFormProps {
  eventId: string;
  data: SiteMapData;
  /**
   * Null is allowed for a link that comes back without a path; the view then shows no notice.
   */
  onMade: (path: string | null) => void;
  onClose: () => void;
}

function LinkForm({ eventId, data, onMade, onClose }: LinkFormProps) {
  const { t } = useTranslation("eventSitePlan");
  // Kept in state so that the earliest day stays the same `Date` for as long as the form is open,
  // instead of a new object at each render.
  const [today] = useState(() => new Date());
  const { makeLink } = useSiteMapActions(eventId);
  // Name and last day are required, but the places are not: `mapItemIds` starts as an empty list
  // and may be sent that way.
  return (
    <FormDialog
      title={t("links.make")}
      submitLabel={t("links.make")}
      initialValues={{ name: "", audience: "emergency", until: "", mapItemIds: [] as string[] }}
      // The link works to the end of its last day, by the clock on which the list shows it.
      onSubmit={async ({ until, ...link }) => {
        // `until` is taken out of the values and sent as `expiresAt`. The day alone has no time,
        // so 23:59 is added before `fromFieldTime` reads it; with an earlier time the chosen day
        // would be cut short. The other values go as they are.
        const made = await makeLink({ ...link, expiresAt: fromFieldTime(`${until}T23:59`) });
        // Runs only once the link is stored. If making it fails, the error goes on to the form and
        // an earlier notice stays as it was.
        onMade(made.path);
      }}
      onClose={onClose}
    >
      <TextField name="name" label={t("links.name")} placeholder={t("links.namePlaceholder")} required />
      <RadioField
        name="audience"
        label={t("links.audience")}
        options={AUDIENCES.map((value) => ({
          value,
          label: t(`audiences.${value}.name`),
          description: t(`audiences.${value}.shows`),
        }))}
      />
      <DateField name="until" label={t("links.until")} required minDate={today} />
      <MultiSelectField
        name="mapItemIds"
        label={t("links.places")}
        hint={t("links.placesHint")}
        options={data.items.map(({ id, name }) => ({ value: id, label: name }))}
      />
    </FormDialog>
  );
}
