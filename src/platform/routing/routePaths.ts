export type RouteParams = Readonly<Record<string, string>>;

/** A path, or a path with parameters: those that it names in brackets are filled in, the others travel with it. */
export type Href = string | { pathname: string; params?: Readonly<Record<string, string | undefined>> };

export interface RouteConfig {
  /** The names of the route files, such as "index" and "conversation/[id]". */
  names: readonly string[];
  /** Every path passes here before it is matched. */
  redirectSystemPath?(link: { path: string }): string;
  /** Parameters that mean something to this visit only, and so never show in the address. */
  oneTimeParams?: readonly string[];
}

export interface Route {
  /** The name of the route file. */
  name: string;
  pathname: string;
  params: RouteParams;
}

export const HOME: Route = { name: "index", pathname: "/", params: {} };

const segmentsOf = (path: string) => path.split("/").filter(Boolean);
const parameterOf = (segment: string) => /^\[(.+)\]$/.exec(segment)?.[1];
const parametersOf = (name: string) => segmentsOf(name).flatMap((segment) => parameterOf(segment) ?? []);

/** "_layout" and "+native-intent" are route files, but no screens. */
const isScreen = (name: string) => !/^(_layout$|\+)/.test(name);

function withQuery(
  path: string,
  params: Readonly<Record<string, string | undefined>>,
  leftOut: string[],
): string {
  const query = new URLSearchParams();
  for (const [key, value] of Object.entries(params)) {
    if (value !== undefined && !leftOut.includes(key)) query.set(key, value);
  }
  const text = query.toString();
  return text ? `${path}${path.includes("?") ? "&" : "?"}${text}` : path;
}

function pathOf(href: Href): string {
  if (typeof href === "string") return href;
  const { pathname, params = {} } = href;
  const filled = pathname.replace(/\[(.+?)\]/g, (_, key: string) => encodeURIComponent(params[key] ?? ""));
  return withQuery(filled, params, parametersOf(pathname));
}

function matchSegments(name: string, segments: string[]): RouteParams | null {
  const pattern = segmentsOf(name.replace(/(^|\/)index$/, ""));
  if (pattern.length !== segments.length) return null;
  const params: Record<string, string> = {};
  for (const [index, segment] of segments.entries()) {
    const expected = pattern[index] ?? "";
    const key = parameterOf(expected);
    if (key) params[key] = segment;
    else if (expected !== segment) return null;
  }
  return params;
}

function decodedSegments(pathname: string): string[] | null {
  try {
    return segmentsOf(pathname).map(decodeURIComponent);
  } catch {
    return null;
  }
}

/** Of a repeated parameter the first counts. */
function firstValues(query: string): RouteParams {
  const given = new URLSearchParams(query);
  return Object.fromEntries([...given.keys()].map((key) => [key, given.get(key) ?? ""]));
}

/** The route that a link leads to. One that leads nowhere leads home. */
export function resolveRoute(config: RouteConfig, href: Href): Route {
  const asked = pathOf(href);
  const path = config.redirectSystemPath?.({ path: asked }) ?? asked;
  const [, pathname = "", query = ""] = /^([^?#]*)(?:\?([^#]*))?/.exec(path) ?? [];
  const segments = decodedSegments(pathname);
  if (!segments) return HOME;
  const literalFirst = config.names
    .filter(isScreen)
    .sort((a, b) => parametersOf(a).length - parametersOf(b).length);
  for (const name of literalFirst) {
    const named = matchSegments(name, segments);
    if (!named) continue;
    const params = { ...firstValues(query), ...named };
    return { name, pathname: `/${segments.map(encodeURIComponent).join("/")}`, params };
  }
  return HOME;
}

/** The path with every parameter that it doesn't hold already, but for those that are `hidden`. */
export function addressOf(route: Route, hidden: readonly string[] = []): string {
  return withQuery(route.pathname, route.params, [...parametersOf(route.name), ...hidden]);
}
