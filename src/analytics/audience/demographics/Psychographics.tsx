/*
 * Shows an audience's interests as rows with a share and, where there are any, its professions as
 * a table. Both components build psychographicsQuery from the same owner, so the query cache can
 * serve them from one entry.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { ProgressRow } from "@/kit/status/ProgressRow";
import { DataTable } from "@/kit/table/DataTable";
import { psychographicsQuery, type AudienceOwner, type Profession } from "../audience-service";
import { shareOf } from "../groups";
import { AudienceState } from "./AudienceState";

export function InterestsSection({ owner }: { owner: AudienceOwner }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const profile = useQuery(psychographicsQuery(owner));
  // The share is taken of all buyers, not of the sum of the counts, so the rows needn't add up to
  // a whole when a buyer has several interests. The name is the row's key, so names have to differ
  // within the list.
  return (
    <Card title={t("psychographics.interests")} subtitle={t("psychographics.interestsHint")}>
      <AudienceState
        of={profile}
        isEmpty={({ traits }) => !traits.length}
        empty={<EmptyState iconName="statistics" title={t("psychographics.noInterests")} />}
      >
        {({ buyers, traits }) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            {traits.map(({ name, count }) => (
              <ProgressRow key={name} label={name} count={format.number(count)} percent={shareOf(count, buyers)} />
            ))}
          </div>
        )}
      </AudienceState>
    </Card>
  );
}

/**
 * Loading, failure and the empty message are left to InterestsSection. The table joins only when
 * there are professions, and on wide screens the column flow then gives it a second column of
 * equal width; without it the interests fill the row.
 */
export function EventAudiencePsychographics({ owner }: { owner: AudienceOwner }) {
  const { t } = useTranslation("events", { keyPrefix: "demographics.professions" });
  const column = useColumn<Profession>();
  // The list is empty while nothing has loaded and also after a failure without earlier data, so
  // the table stays away in both cases.
  const professions = useQuery(psychographicsQuery(owner)).data?.professions ?? [];
  // A row is identified by its place in the data. Paging starts with the 11th profession, as one
  // page holds ten.
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:auto-cols-fr tw:lg:grid-flow-col">
      <InterestsSection owner={owner} />
      {professions.length > 0 && (
        <DataTable
          tableHeader={{ title: t("title"), isCopyAction: true }}
          columns={[
            { key: "title", title: t("columns.title"), sortable: true, width: "minmax(96px, 1fr)" },
            { key: "company", title: t("columns.company"), sortable: true, width: "minmax(90px, 1fr)" },
            column.count("number", t("columns.number"), { width: "72px" }),
          ]}
          data={professions}
          getRowId={(_, index) => index}
          isMobileView={false}
          isPaginationEnabled={professions.length > 10}
          initialPageSize={10}
        />
      )}
    </div>
  );
}
