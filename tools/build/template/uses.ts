/** What a template may do with a value. Only the compiler reads this, through the sources of `checks/template-types.ts`. */

/** What a feature's file binds; nothing where it has no `bindings`. */
export type BindingsOf<Feature> = Feature extends { bindings: (page: never) => infer Bound }
  ? Bound
  : unknown;

type Absent = null | undefined;

/** `false` is what `isLate && 'Trễ hạn'` leaves, and prints nothing. */
export declare function text(value: string | number | false | Absent): void;

export declare function attribute(value: string | number | boolean | Absent): void;

export declare function list<Rows extends readonly unknown[]>(rows: Rows | Absent): Rows;

interface Events extends HTMLElementEventMap {
  doubleclick: MouseEvent;
}

export declare function handler<Name extends keyof Events>(
  event: Name,
  handle: ((event: Events[Name]) => unknown) | Absent,
): void;
