import { tables } from '../../server/database';

/** A kind of message or to-do. Its name and the users who may see it are defined in the app. */
interface TodoType {
  id: string;
  /** Ids of the users who have switched this kind off. */
  offFor: string[];
}

declare module '../../server/database' {
  interface Database {
    todoTypes: TodoType[];
  }
}

const ids = '1010 1003 1006 1007 1009 1011 1017 1012 1018 1020 1013 1014 1015 1016 1002 1008 1019'.split(' ');

tables({
  todoTypes: ({ users: [clerk] }) => ids.map((id) => ({ id, offFor: id === '1017' ? [clerk.id] : [] })),
});
