import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { id, record } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { afterPaint } from "@/kit/browser/after-paint";
import { myCommissionPath } from "./commission-paths";

const earnedQuery = listQuery({
  path: myCommissionPath("events"),
  params: { page: 1, per_page: 1 },
  of: record({ eventId: id }),
});

/** Whether the user has ever earned commission. It is asked once, after the page is drawn, and only where it matters. */
export function useHasEarned(matters: boolean): boolean {
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => afterPaint(() => setDrawn(true)), []);
  const earned = useQuery({
    ...earnedQuery,
    enabled: matters && isDrawn,
    staleTime: Infinity,
    gcTime: Infinity,
    retry: false,
  });
  return !!earned.data?.length;
}
