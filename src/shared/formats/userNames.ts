interface Named {
  id: number
  name?: string | null
  email?: string | null
}

export const userName = ({ id, name }: Named) => name || `User #${id}`

/** The name with the e-mail address, which tells apart two people of one name. */
export const nameAndEmail = (user: Named) => (user.email ? `${userName(user)} (${user.email})` : userName(user))
