/*
 * Loads the gender counts of an event or a brand and hands them to a donut chart in the fixed
 * order of GENDERS, not by size.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import { Card } from "@/kit/layout/Card";
import { Skeleton } from "@/kit/status/Skeleton";
import { genderQuery, type AudienceOwner } from "../audience-service";
import { AudienceState } from "./AudienceState";

/**
 * Each name is both a field of the loaded counts and a text key under genderBreakdown, so the
 * three must stay in step.
 */
const GENDERS = ["female", "male", "undisclosed"] as const;

export function GenderSection({ owner }: { owner: AudienceOwner }) {
  const { t } = useTranslation("analytics", { keyPrefix: "genderBreakdown" });
  // The word for buyers lives with the device texts in another namespace, hence the second
  // translator.
  const { t: word } = useTranslation("events", { keyPrefix: "devices" });
  const gender = useQuery(genderQuery(owner));
  return (
    <Card title={t("title")} subtitle={t("subtitle")}>
      <AudienceState of={gender} loading={<Skeleton className="tw:h-80" />}>
        {(counts) => (
          <DonutPieChart
            data={GENDERS.map((each) => ({ label: t(each), value: counts[each] }))}
            hintLabel={(count) => word("buyersWord", { count })}
            showPercentage
          />
        )}
      </AudienceState>
    </Card>
  );
}
