import type { Context } from "hono";
import { languageFor, readAttributes, Refusal, refuseFields, toResource, type Problems } from "./answers.ts";
import type { Api } from "./api.ts";
import { paged, pageOf, searchIn, type Page } from "./paging.ts";
import { KEY_FIELDS, oncePerRequestKey } from "./request-keys.ts";
import { scopeOf, userFor, type Right } from "./rights.ts";
import type { Table } from "./table.ts";
import { recordOf } from "./teams.ts";
import type { UserRow, World } from "./world.ts";

type Values = Record<string, unknown>;

/** The request that a resource's rules are asked about. */
export interface Asked {
  world: World;
  user: UserRow;
  query: Record<string, string | undefined>;
  /** The local API's own address, for links to its outside pages. */
  origin: string;
  language: string;
  /** The body's values, plain or a JSON:API document's attributes; unchecked. */
  sent: Values;
}

export interface ResourcePlan<Row extends { id: string }> {
  /** Under "/api/". Each parameter is a field of the rows; `:eventId`, `:brandId` or `:tourId` is what the right is about. */
  path: string;
  table: Table<Row>;
  may: Right | { read: Right; write: Right };
  /** Everybody has rows of their own, by `userId`. */
  personal?: boolean;
  /** The routes that it has; all five unless named. A change is a PATCH or a PUT. */
  only?: ("list" | "read" | "create" | "change" | "remove")[];

  /** What a request may set, each with its default. Null puts the default back; a value of another type is refused. */
  fields?: NoInfer<Partial<Row>>;
  /** Maps that a change is laid over: a key that it doesn't name stays, one that it sets to null goes. */
  merges?: (keyof Row & string)[];
  /** The problems of a row as it would be saved, by field. It may also throw a `Refusal`. */
  check?: (row: Row, asked: Asked & { before?: Row; others: Row[] }) => Problems;
  /** These give what the platform itself sets on the saved row. */
  onCreate?: (row: Row, asked: Asked) => NoInfer<Partial<Row>> | void;
  onChange?: (row: Row, asked: Asked) => NoInfer<Partial<Row>> | void;
  /** Throws a `Refusal` to keep the row. */
  onRemove?: (row: Row, asked: Asked) => void;
  /** Hears of each write: a new row has no `before`, a removed one no `after`. It may still set fields of `after`. */
  onWritten?: (rows: { before?: Row; after?: Row }, asked: Asked) => void;
  /** The field that counts changes. A write that names another number, under this name or as the expected one, gets 409. */
  version?: keyof Row & string;

  /** Makes the answers JSON:API resources of this type. */
  type?: string;
  show?: (row: Row, asked: Asked) => { id: string | number };
  /** The body that carries one record; `{ data }` unless given. */
  one?: (shown: object) => object;
  /** The body that carries a page; `paged.meta` unless given. */
  list?: (page: Page<object>, asked: Asked) => object;
  /** The size of a page where the query names none; else all rows. */
  perPage?: number;
  /**
   * What a search looks through. Unless this or `arrange` is given, that is the texts among `fields`; and unless `filters`
   * or `arrange` is given, the query may ask for any of `fields`.
   */
  search?: (row: Row) => (string | null | undefined)[];
  /** Fields that the query may ask for by their names, with one value or several between commas. */
  filters?: (keyof Row & string)[];
  /** Orders or narrows a list; else it goes by the field that the query's `sort` names, or the newest row comes first. */
  arrange?: (rows: Row[], asked: Asked) => Row[];
}

const kindOf = (value: unknown) => (Array.isArray(value) ? "list" : typeof value);

/** The values of `fields` among those sent. */
function accepted(fields: Values, sent: Values): Values {
  const names = Object.keys(fields).filter((name) => name in sent);
  const values = Object.fromEntries(names.map((name) => [name, sent[name] ?? structuredClone(fields[name])]));
  const isWrong = (name: string) => kindOf(values[name]) !== kindOf(fields[name] ?? values[name]);
  refuseFields(Object.fromEntries(names.filter(isWrong).map((name) => [name, `Must be a ${kindOf(fields[name])}`])));
  return values;
}

const collator = new Intl.Collator("en-GB", { numeric: true });
const compare = (one: unknown, other: unknown): number =>
  typeof one === "number" && typeof other === "number"
    ? one - other
    : collator.compare(String(one ?? ""), String(other ?? ""));

/** By the field that the query's `sort` names, where the rows have it; else the newest first. */
function sorted<Row extends object>(rows: Row[], { sort = "", direction }: Asked["query"]): Row[] {
  if (!rows.some((row) => Object.hasOwn(row, sort))) return rows.toReversed();
  const rising = rows.toSorted((one, other) => compare((one as Values)[sort], (other as Values)[sort]));
  return direction === "asc" ? rising : rising.toReversed();
}

/** The same values, of which those that are asked for are noted in `read`. */
const remembering = (values: Values, read: Set<string>): Values =>
  new Proxy(values, { get: (_, name) => (read.add(String(name)), Reflect.get(values, name)) });

const layOver = (kept: unknown, sent: unknown): Values =>
  Object.fromEntries(
    Object.entries({ ...(kept as Values), ...(sent as Values) }).filter(([, value]) => value !== null),
  );

/** Adds the routes that list, read, create, change and remove the rows of a table. */
export function addResource<Row extends { id: string }>({ app, world }: Api, plan: ResourcePlan<Row>) {
  const {
    table,
    version,
    type,
    fields = {} as Values,
    merges = [],
    only = ["list", "read", "create", "change", "remove"],
  } = plan;
  const rights = typeof plan.may === "string" ? { read: plan.may, write: plan.may } : plan.may;
  const path = `/api/${plan.path}`;
  const valueOf = (row: Row, name: string) => (row as Values)[name];
  const told = new Set<string>();

  // What is arranged by hand may be searched and filtered there too.
  const usual = plan.arrange ? [] : Object.keys(fields).filter((name) => Object(fields[name]) !== fields[name]);
  const textsOf = (row: Row) => usual.map((name) => valueOf(row, name)).filter((value) => typeof value === "string");
  const { filters = usual, search = usual.length ? textsOf : undefined } = plan;

  /** Admits a request, and gives the rows that it can reach. */
  async function open(c: Context, right: Right) {
    const { id, ...others } = c.req.param();
    // A route of one's own may name something below the row, too.
    const parents = Object.fromEntries(Object.entries(others).filter(([name]) => plan.path.includes(`:${name}`)));
    const scope = scopeOf(right);
    const scopeId = scope && parents[`${scope}Id`];
    userFor(c, "signedIn");
    if (scope && !recordOf(world, scope, scopeId)) throw new Refusal(404, `This ${scope} doesn't exist`);
    const user = userFor(c, right, scopeId);
    const sent = await readAttributes(c);
    const read = new Set<string>();
    const asked: Asked = {
      world,
      user,
      query: c.req.query(),
      origin: new URL(c.req.url).origin,
      language: languageFor(c),
      sent: remembering(sent, read),
    };
    const owners = { ...parents, ...(plan.personal && { userId: user.id }) };
    const isReached = (row: Row) => Object.entries(owners).every(([name, value]) => valueOf(row, name) === value);
    function named(): Row {
      const row = table(world).find(id);
      if (!row || !isReached(row)) throw new Refusal(404, "This doesn't exist any more");
      return row;
    }
    return { asked, sent, read, owners, named, rows: () => table(world).all(isReached) };
  }
  type Opened = Awaited<ReturnType<typeof open>>;

  function show(row: Row, asked: Asked): object {
    const shown = plan.show?.(row, asked) ?? { ...row };
    return type ? toResource(type, { ...shown, id: String(shown.id) }) : shown;
  }
  const one = (row: Row, asked: Asked) => plan.one?.(show(row, asked)) ?? { data: show(row, asked) };

  /** The named row, unless somebody has changed it since the request's sender read it. */
  function current({ named, asked }: Opened): Row {
    const row = named();
    if (!version) return row;
    const names = [`expected_${version}`, "expected_version", "expectedVersion", "expectedRevision", version];
    const expected = names
      .map((name) => asked.sent[name] ?? asked.query[name])
      .find((value) => value !== undefined && value !== null);
    if (expected !== undefined && Number(expected) !== valueOf(row, version))
      throw new Refusal(409, "Somebody else has changed this", {
        data: show(row, asked),
        beside: { error: "version_conflict" },
      });
    return row;
  }

  function change(row: Row, values: Partial<Row> | void): Row {
    return Object.assign(row, values, version && { [version]: Number(valueOf(row, version)) + 1 });
  }

  function written(after: Row, { asked }: Opened, before?: Row): Row {
    plan.onWritten?.({ before, after }, asked);
    return after;
  }

  function check(row: Row, { asked, rows }: Opened, before?: Row): void {
    refuseFields(plan.check?.(row, { ...asked, before, others: rows().filter((other) => other !== before) }) ?? {});
  }

  /** Tells whoever writes a page, in the terminal of `npm run dev`, which of its fields were sent for nothing. */
  function tellOfUnread({ sent, read }: Opened): void {
    const isNews = (name: string) => !read.has(name) && !KEY_FIELDS.includes(name);
    for (const name of process.env.PAGES_URL ? Object.keys(sent).filter(isNews) : []) {
      if (!told.has(`${path} ${name}`)) console.warn(`${path} doesn't know the field "${name}" that a page sends.`);
      told.add(`${path} ${name}`);
    }
  }

  const write =
    (status: 200 | 201, carryOut: (opened: Opened) => Row | void, right = rights.write, answerWith = one) =>
    async (c: Context) => {
      const opened = await open(c, right);
      const answer = () => {
        const row = carryOut(opened);
        tellOfUnread(opened);
        return row && answerWith(row, opened.asked);
      };
      const body = oncePerRequestKey(c, world, answer, opened.sent);
      return body ? c.json(body, status) : c.body(null, 204);
    };

  if (only.includes("list"))
    app.get(path, async (c) => {
      const { asked, rows } = await open(c, rights.read);
      const isAskedFor = (row: Row, name: string) =>
        !asked.query[name] || asked.query[name].split(",").includes(String(valueOf(row, name)));
      const filtered = rows().filter((row) => filters.every((name) => isAskedFor(row, name)));
      const found = search ? searchIn(filtered, asked.query, search) : filtered;
      const arranged = plan.arrange?.(found, asked) ?? sorted(found, asked.query);
      const page = pageOf(arranged, asked.query, plan.perPage ?? arranged.length);
      const list: NonNullable<typeof plan.list> = plan.list ?? paged.meta;
      return c.json(list({ ...page, rows: page.rows.map((row) => show(row, asked)) }, asked));
    });

  if (only.includes("read"))
    app.get(`${path}/:id`, async (c) => {
      const { asked, named } = await open(c, rights.read);
      return c.json(one(named(), asked));
    });

  const create = write(201, (opened) => {
    const values = { ...structuredClone(fields), ...accepted(fields, opened.asked.sent), ...opened.owners };
    const draft = { ...values, ...(version && { [version]: 1 }) } as Row;
    check(draft, opened);
    const row = table(world).create(draft);
    try {
      Object.assign(row, plan.onCreate?.(row, opened.asked));
    } catch (refusal) {
      table(world).remove(row.id);
      throw refusal;
    }
    return written(row, opened);
  });
  if (only.includes("create")) app.post(path, create);

  const update = write(200, (opened) => {
    const row = current(opened);
    const sent = accepted(fields, opened.asked.sent);
    const merged = merges.filter((name) => name in sent).map((name) => [name, layOver(valueOf(row, name), sent[name])]);
    const values = { ...sent, ...Object.fromEntries(merged) } as Partial<Row>;
    check({ ...row, ...values }, opened, row);
    const before = { ...row };
    return written(Object.assign(change(row, values), plan.onChange?.(row, opened.asked)), opened, before);
  });
  if (only.includes("change")) app.on(["PATCH", "PUT"], `${path}/:id`, update);

  const remove = write(200, (opened) => {
    const row = current(opened);
    plan.onRemove?.(row, opened.asked);
    table(world).remove(row.id);
    plan.onWritten?.({ before: row }, opened.asked);
  });
  if (only.includes("remove")) app.delete(`${path}/:id`, remove);

  return {
    /**
     * Adds `POST <path>/:id/<name>`, with the right, version and request key of a change. `act` gives what changes, and
     * `bodyOf` the answer, where that isn't the resource's usual one.
     */
    addAction(
      name: string,
      act: (row: Row, asked: Asked) => Partial<Row> | void,
      right?: Right,
      bodyOf?: (shown: object) => object,
    ): void {
      const carryOut = (opened: Opened) => {
        const row = current(opened);
        const before = { ...row };
        return written(change(row, act(row, opened.asked)), opened, before);
      };
      const answerWith = bodyOf && ((row: Row, asked: Asked) => bodyOf(show(row, asked)));
      app.post(`${path}/:id/${name}`, write(200, carryOut, right, answerWith));
    },
    /** For a route of one's own under `<path>/:id`: that row, for a user who has the right. */
    rowFor: async (c: Context, right = rights.read): Promise<Row> => (await open(c, right)).named(),
  };
}
