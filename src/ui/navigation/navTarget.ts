/**
 * The parameters of every route that is opened by its own name. This interface and the next two are filled by the
 * shell, from its tables (`app/navigation/routeParams.ts`).
 */
// biome-ignore lint/suspicious/noEmptyInterface: see above
export interface RouteParams {}

/** The parameters of every sheet. */
// biome-ignore lint/suspicious/noEmptyInterface: see above
export interface SheetParams {}

/** For every stack that is opened with one of its screens, the parameters of all that it holds. */
export interface StackParams {
  NavModalStack: SheetParams;
}

type PassProps<Params> = keyof Params extends never
  ? { passProps?: undefined }
  : object extends Params
    ? { passProps?: Params }
    : { passProps: Params };

type Target<Table> = {
  [Name in keyof Table]: { screen: Name; childScreen?: undefined } & PassProps<Table[Name]>;
}[keyof Table];

type ChildTarget<Stack extends keyof StackParams> = {
  [Name in keyof StackParams[Stack]]: { screen: Stack; childScreen: Name } & PassProps<
    StackParams[Stack][Name]
  >;
}[keyof StackParams[Stack]];

/** A route with its parameters. */
export type RouteTarget = Target<RouteParams>;

/** Above an open sheet another can be pushed by its own name. */
export type PushTarget = RouteTarget | Target<SheetParams>;

/** A route, or a stack with the screen that it opens on, and the parameters of what is opened. */
export type NavTarget = RouteTarget | { [Stack in keyof StackParams]: ChildTarget<Stack> }[keyof StackParams];
