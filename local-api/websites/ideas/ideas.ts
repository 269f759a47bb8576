import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { SITE_PATH } from "../sites.ts";

export function addIdeaRoutes({ app }: Api): void {
  app.get(`/api/${SITE_PATH}/ideas`, (c) => {
    brandFor(c, "brand.manage");
    return c.json({ data: { items: [], run_pending: false } });
  });
}
