import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { accounts } from "../network/accounts.ts";

export function addAccountRoutes(api: Api): void {
  addResource(api, {
    path: "brand/:brandId/social/accounts",
    table: accounts,
    may: { read: "brand.social", write: "brand.social.accounts" },
    only: ["list", "read"],
    show: ({ id, brandId, refusesPosts: _refusesPosts, ...row }) => ({
      ...row,
      id: Number(id),
      brand_id: Number(brandId),
    }),
    arrange: (rows) => rows,
  });
}
