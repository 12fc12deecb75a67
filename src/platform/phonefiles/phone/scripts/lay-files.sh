#!/bin/bash
# Installs the files that the phone's programs expect. Existing files stay unchanged.
set -u
umask 077                                       # passwords and keys are among them

# put_in_place FRESH NAME: syncs before renaming, since a power cut could otherwise leave an empty file.
put_in_place() { sync "$1" && mv "$1" "$2"; }

# A phone without settings is new, or was reset. Only then the user's own factory settings apply, before the phone's.
factories=(/phone/factory)
[ -e /config/user/user.ini ] || factories=(/data/customfactory /phone/factory)

# Renames damaged files to NAME.bad, which the phone reports to its user: settings without a section, and passwords
# truncated within the first entry, with which nobody could log in.
find /config/{user,system} -name '*.bad*' -prune -o -type f -size +0 -exec grep -aL '\[' {} + 2>/dev/null |
    while read -r settings; do mv "$settings" "$settings.bad"; done
passwords=/config/data/htpasswd
[ ! -s $passwords ] || grep -Eq ':([./0-9A-Za-z]{13}|\$.+\$[./0-9A-Za-z]{22,})\s*$' $passwords ||
    mv $passwords $passwords.bad

mkdir -p /tmp/log /data/userdata/{sound,wallpaper,contact-image,ePhoto}
for factory in "${factories[@]}"; do
    cd "$factory" 2>/dev/null || continue
    { find . -type f ! -name user.ini; find . -name user.ini; } | while read -r file; do    # user.ini last: see above
        [ -s "/config/$file" ] || [ -e "/config/$file" -a ! -s "$file" ] && continue
        mkdir -p "/config/${file%/*}"
        # An empty file was left by a full disk or a power cut, except vpm.cfg, which older versions had empty. The
        # phone reports NAME.bad to its user.
        [ ! -f "/config/$file" ] || [ "$file" = ./user/vpm.cfg ] || mv -n "/config/$file" "/config/$file.bad"
        cp --no-preserve=mode "$file" "/config/$file.new" && put_in_place "/config/$file.new" "/config/$file" ||
            rm -f "/config/$file.new"
    done
done
# The phone's own certificate with its key. While the disk is full, the web server uses the copy in "/tmp".
name=phonedev/WebServer
device=/config/certs/$name fresh=/tmp/WebServer
if ! { openssl x509 -noout -in $device.pem && openssl pkey -noout -in $device.pem; } 2>/dev/null; then
    said=$(openssl req -x509 -days 7300 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -noenc \
        -config /phone/factory/certs/$name.cnf -keyout $fresh.key -out $fresh.crt 2>&1) ||
        echo "Cannot create the certificate of the web server: $said" >&2
    cat $fresh.crt $fresh.key >$fresh.pem
    cp $fresh.pem $device.new && put_in_place $device.new $device.pem && rm $fresh.pem
    rm -f $device.new $fresh.{key,crt}
fi

# "phoneca" has the machine's certificate authorities, "ca" has links to them and those that the user adds. OpenSSL
# looks for the names HASH.0.
cd /config/certs || exit
if [ ! phoneca -nt /etc/ssl/certs/ ]; then
    rm -rf phoneca.new
    mkdir -p ca phoneca.new
    find /etc/ssl/certs/ -type l -exec cp -P -t phoneca.new {} +
    find ca -lname '../phoneca/*' -delete
    (cd phoneca.new && printf '../phoneca/%s\0' *.[0-9]) | xargs -0 ln -sf -t ca
    rm -rf phoneca
    put_in_place phoneca.new phoneca
fi
