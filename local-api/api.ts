import type { Context, Hono } from "hono";
import { getCookie } from "hono/cookie";
import { Refusal } from "./answers.ts";
import type { Right } from "./rights.ts";
import type { UserRow, World } from "./world.ts";

/** What each feature area is given to add its routes to; paths start with "/api/". */
export interface Api {
  app: Hono;
  world: World;
}

declare module "hono" {
  interface ContextVariableMap {
    world: World;
    /** A right that the path itself gives, beside those of the user's roles. */
    granted?: Right;
  }
}

export type AddRoutes = (api: Api) => void;

export const SESSION = "D-DL-WSXFVNOGV";

export const sessionOf = (c: Context, world: World) =>
  world.sessions.find(c.req.header(SESSION) ?? getCookie(c, SESSION));

/** The signed-in user of a request; without one the request is refused. */
export function userOf(c: Context, world: World): UserRow {
  const session = sessionOf(c, world);
  const user = session && !session.pendingTwoFactor ? world.users.find(session.userId) : undefined;
  if (!user) throw new Refusal(401, "Unauthorized");
  return user;
}
