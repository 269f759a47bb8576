import type { SiteCollectionItem } from "../sites/site-records";

/** Times without a zone are in UTC. */
const momentOf = (time: string) => Date.parse(/Z$|[+-]\d\d:?\d\d$/.test(time) ? time : `${time.replace(" ", "T")}Z`);

/** Whether an entry that is published waits for its time. */
export const isScheduled = ({ status, publishAt }: Pick<SiteCollectionItem, "status" | "publishAt">, now: number) =>
  status === "published" && !!publishAt && momentOf(publishAt) > now;

/** Whether visitors see the entry. */
export const isShown = (item: Pick<SiteCollectionItem, "status" | "publishAt">, now: number) =>
  item.status === "published" && !isScheduled(item, now);
